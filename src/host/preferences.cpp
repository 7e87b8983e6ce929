/*
 * Holds typed values in a map that is loaded once from a JSON file and written back whole. Setters
 * only mark a change; update, flush or the destructor brings it to the file. One store serves the
 * whole program, made at its first use unless another was put in place.
 */
#include "host/preferences.h"

#include <nlohmann/json.hpp>

#include "host/files.h"

namespace host {

Preferences::Preferences(std::filesystem::path path) : file(std::move(path)) {
  read();
}

void Preferences::read() {
  std::error_code problem;
  // A missing file is an ordinary first start. When even that cannot be told, reading is tried all
  // the same.
  if (!std::filesystem::exists(file, problem) && !problem) return;
  auto content = readFile(file);
  // Parsing does not throw here: broken text, or the empty text of a failed read, gives a value
  // that is no object and leads to putAside.
  auto stored = nlohmann::json::parse(content.value_or(""), nullptr, false);
  if (stored.is_object()) {
    for (const auto& [key, value] : stored.items()) {
      if (value.is_string()) values[key] = value.get<std::string>();
      if (value.is_boolean()) values[key] = value.get<bool>();
      if (value.is_number_integer()) values[key] = value.get<long long>();
    }
    return;
  }
  // One that stays in the way is not written over.
  if (!putAside(file)) file.clear();
}

std::string Preferences::text(std::string_view key) const {
  auto found = values.find(key);
  const auto* held = found == values.end() ? nullptr : std::get_if<std::string>(&found->second);
  return held ? *held : "";
}

bool Preferences::flag(std::string_view key) const {
  auto found = values.find(key);
  const auto* held = found == values.end() ? nullptr : std::get_if<bool>(&found->second);
  return held && *held;
}

long long Preferences::number(std::string_view key) const {
  auto found = values.find(key);
  const auto* held = found == values.end() ? nullptr : std::get_if<long long>(&found->second);
  return held ? *held : 0;
}

void Preferences::set(std::string_view key, Stored value) {
  auto [place, added] = values.try_emplace(std::string(key));
  // A new key counts as a change even when its value is "", since try_emplace has just put an
  // empty text there.
  if (!added && place->second == value) return;
  place->second = std::move(value);
  changed = true;
}

void Preferences::flush() {
  if (!changed) return;
  changed = false;
  changeSeen = 0;
  // In memory alone.
  if (file.empty()) return;
  nlohmann::json stored = nlohmann::json::object();
  for (const auto& [key, value] : values) {
    std::visit([&, name = key](const auto& held) { stored[name] = held; }, value);
  }
  // Text that is no UTF-8 would make the writer throw; it is written as well as it can be.
  changed = !writeFile(file, stored.dump(1, '\t', false, nlohmann::json::error_handler_t::replace));
}

void Preferences::update(double now) {
  if (!changed) return;
  // Zero means that no update has seen the change yet. Seen at 10.0, it is written by the first
  // update from 11.0 on, and further changes meanwhile do not put that off.
  if (changeSeen == 0) changeSeen = now;
  if (now - changeSeen < 1) return;
  // A failed write sets changed again, and the time put 60 seconds ahead makes the next try come
  // after 61.
  flush();
  // A full disk may have room later.
  if (changed) changeSeen = now + 60;
}

namespace {
std::unique_ptr<Preferences>& currentStore() {
  static std::unique_ptr<Preferences> store;
  return store;
}
}  // namespace

Preferences& preferences() {
  auto& store = currentStore();
  if (!store) store = std::make_unique<Preferences>(writableFolder() / "preferences.json");
  return *store;
}

void usePreferences(std::unique_ptr<Preferences> store) {
  // The former store writes its changes as it is destroyed, and references to it from
  // preferences() must not be used afterwards.
  currentStore() = std::move(store);
}

}  // namespace host
