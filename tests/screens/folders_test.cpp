/*
 * Reads the order of the screen folders from folders.txt, then walks through the sources below
 * src/screens and compares the place of each file's folder with the places of the folders it
 * includes. The paths are relative, so the test has to run from the directory that holds src.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>

// src/screens/folders.txt lists every folder of screens, and each includes only what stands below it there.
TEST(Folders, UseOnlyThoseBelowThem) {
  const std::filesystem::path screens = "src/screens";
  const std::regex listed("([a-z]+)  .*"), included("#include \"screens/([a-z]+)/.*");
  std::map<std::string, int> places;
  std::smatch found;
  std::ifstream list(screens / "folders.txt");
  for (std::string line; std::getline(list, line);) {
    if (std::regex_match(line, found, listed)) places.emplace(found[1], places.size());
  }
  for (const auto& file : std::filesystem::recursive_directory_iterator(screens)) {
    if (!file.is_regular_file() || file.path().parent_path() == screens) continue;
    // The first part of the path counts, so a file in a deeper folder goes by the folder at the
    // top.
    const std::string folder = std::filesystem::relative(file.path(), screens).begin()->string();
    ASSERT_TRUE(places.contains(folder)) << folder << " is missing in folders.txt";
    std::ifstream source(file.path());
    for (std::string line; std::getline(source, line);) {
      if (!std::regex_match(line, found, included)) continue;
      // Equal places pass, so a folder may include itself.
      EXPECT_GE(places[found[1]], places[folder]) << file.path() << ": " << line;
    }
  }
}
