#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

namespace host {

// The few choices that the client remembers on this device: texts, flags and whole numbers by key.
//
// A change reaches the file at flush, soon after when update is called every frame, and at the end of the
// program. A file that cannot be read is kept aside under another name, never written over.
class Preferences {
 public:
  // A store that lives in memory alone.
  Preferences() = default;
  explicit Preferences(std::filesystem::path file);
  ~Preferences() { flush(); }
  Preferences(const Preferences&) = delete;
  Preferences& operator=(const Preferences&) = delete;

  // What is stored under the key; "", false or 0 when there is nothing of that kind.
  std::string text(std::string_view key) const;
  bool flag(std::string_view key) const;
  long long number(std::string_view key) const;

  void setText(std::string_view key, std::string_view value) { set(key, std::string(value)); }
  void setFlag(std::string_view key, bool value) { set(key, value); }
  void setNumber(std::string_view key, long long value) { set(key, value); }

  // Writes what changed.
  void flush();

  // Writes changes that are a second old; `now` is any clock in seconds.
  void update(double now);

 private:
  using Stored = std::variant<std::string, bool, long long>;

  void set(std::string_view key, Stored value);
  void read();

  std::filesystem::path file;
  std::map<std::string, Stored, std::less<>> values;
  bool changed = false;
  double changeSeen = 0;
};

// The store of this device, "preferences.json" in the writable folder.
Preferences& preferences();

// Puts another store in its place, for tests; nothing lets the device's own come back.
void usePreferences(std::unique_ptr<Preferences> store);

}  // namespace host
