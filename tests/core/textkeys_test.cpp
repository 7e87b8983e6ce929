#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <regex>

#include "core/localstring.h"
#include "host/files.h"

using namespace qv;

namespace {

// The first group of every match in the files of a folder, with the file that it stands in.
std::map<std::string, std::string> found(const std::filesystem::path& folder, const std::string& ending,
                                         const std::regex& pattern) {
  std::map<std::string, std::string> keys;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.path().extension() != ending) continue;
    // A literal that was too long for its line goes on in the next one.
    std::string content =
        std::regex_replace(host::readFile(file.path()).value_or(""), std::regex("\"\\s*\n\\s*\""), "");
    for (std::sregex_iterator match(content.begin(), content.end(), pattern), end; match != end; ++match) {
      keys[(*match)[1]] = file.path().filename();
    }
  }
  return keys;
}

}  // namespace

// Whatever the code or a layout shows by its key has an English text. Keys are a word in capitals, a point
// and more of them ("CHATCONFIG.CANCEL"), or a word and numbers ("window.1.10.1.008").
TEST(TextKeys, HaveAnEnglishText) {
  std::filesystem::path root = host::packagedFolder().parent_path();
  const std::string key = R"(([A-Z][A-Z0-9]+\.[A-Z0-9_]{2,}|[A-Za-z]+(?:\.\d+){4}|@[A-Za-z_]+))";
  // What a number is added to is the beginning of several keys.
  auto keys = found(root / "src", ".cpp", std::regex("\"" + key + "\"(?!\\s*\\+)"));
  keys.merge(found(root / "data/layout", ".yaml", std::regex("text: \"?" + key + "[\",}\\s]")));
  EXPECT_GT(keys.size(), 100u);
  for (const auto& [name, file] : keys) EXPECT_TRUE(hasText(name)) << name << " in " << file;
}
