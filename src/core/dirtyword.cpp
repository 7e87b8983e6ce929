/*
 * Finds the first word of a table that occurs anywhere in a text. The table's keys become a tree
 * of characters, which the check walks anew from each position of the text until a path breaks off
 * or a word ends.
 */
#include "core/dirtyword.h"

#include <map>

#include "core/datatable.h"
#include "core/stringutil.h"
#include "host/fromfiles.h"

namespace qv {

namespace {

// The forbidden words as a tree of characters.
struct WordTree {
  std::map<std::string, WordTree> next;
  bool ending = false;
};

WordTree readWords() {
  WordTree root;
  for (const auto& [word, entry] : getDataTable("dirtywords")->levels().entries) {
    WordTree* node = &root;
    for (const std::string& character : stringutil::toCharArray(word.text)) node = &node->next[character];
    // A key without characters leaves the node at the root, which must not count as an ending.
    node->ending = node != &root;
  }
  return root;
}

}  // namespace

std::optional<std::string> dirtyword_check(std::string_view text) {
  static host::FromFiles words(readWords);
  std::vector<std::string> characters = stringutil::toCharArray(text);
  for (size_t start = 0; start < characters.size(); ++start) {
    const WordTree* node = &words.get();
    std::string found;
    for (size_t i = start; i < characters.size(); ++i) {
      auto next = node->next.find(characters[i]);
      if (next == node->next.end()) break;
      node = &next->second;
      found += characters[i];
      // The shortest word wins: with "ab" and "abc" in the tree, "xabc" answers "ab".
      if (node->ending) return found;
    }
  }
  return std::nullopt;
}

}  // namespace qv
