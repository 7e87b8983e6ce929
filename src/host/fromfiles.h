#pragma once

#include <list>

namespace host {

inline int timesFilesChanged = 0;

// Packaged files have changed while the program runs, as they do for developers: whoever keeps what he has
// read from them reads it again before its next use.
inline void readFilesAgain() {
  ++timesFilesChanged;
}

// What was read from packaged files, or room for it. What it was before the files changed stays as well,
// since others may still point into it.
template <typename Content>
class FromFiles {
 public:
  explicit FromFiles(Content (*read)() = [] { return Content(); }) : read(read) {
    readings.push_back(read());
  }

  // Goes on with the former content when the new one cannot be read.
  Content& get() {
    if (known != timesFilesChanged) {
      known = timesFilesChanged;
      readings.push_back(read());
    }
    return readings.back();
  }

 private:
  Content (*read)();
  std::list<Content> readings;
  int known = timesFilesChanged;
};

}  // namespace host
