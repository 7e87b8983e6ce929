/*
 * Makes a second packaged folder out of the current one and has the host use it while the object
 * lives. The switch comes after the folder is filled; the destructor switches back before it
 * clears the tables and has files read again.
 */
#pragma once

#include <algorithm>
#include <filesystem>
#include <initializer_list>
#include <string_view>

#include "core/datatable.h"
#include "host/files.h"
#include "host/fromfiles.h"

// The game's own data, but for some of its folders, which are copies that a test may change.
class ChangeableData {
 public:
  // The copy must start out empty, since an entry already there makes the linking throw. Only
  // names directly below the packaged folder are compared.
  ChangeableData(std::filesystem::path copy, std::initializer_list<std::string_view> changeable)
      : folder(std::move(copy)), packaged(host::packagedFolder()) {
    std::filesystem::create_directories(folder);
    for (const auto& entry : std::filesystem::directory_iterator(packaged)) {
      const std::filesystem::path place = folder / entry.path().filename();
      if (std::ranges::count(changeable, entry.path().filename().string()) > 0) {
        std::filesystem::copy(entry.path(), place, std::filesystem::copy_options::recursive);
      } else {
        // Writing through a link would change the packaged data itself.
        std::filesystem::create_directory_symlink(entry.path(), place);
      }
    }
    host::setPackagedFolder(folder);
  }
  ~ChangeableData() {
    host::setPackagedFolder(packaged);
    qv::clearDataTable();
    host::readFilesAgain();
  }
  ChangeableData(const ChangeableData&) = delete;
  ChangeableData& operator=(const ChangeableData&) = delete;

  const std::filesystem::path folder;

 private:
  const std::filesystem::path packaged;
};
