#pragma once

#include <cstring>
#include <functional>
#include <string>
#include <type_traits>
#include <vector>

namespace campaign {

std::vector<std::string> inProcesses(int seeds, const std::function<std::string(int seed)>& work);

// Does the work for each seed from 1 on in a process of its own, since a process has one clock, and gives
// what each of them has found. Some cores are left to others.
template <typename Work>
auto forEachSeed(int seeds, const Work& work) {
  using Found = std::invoke_result_t<Work, int>;
  using Item = typename Found::value_type;
  static_assert(std::is_trivially_copyable_v<Item>);
  std::vector<Found> all;
  for (const std::string& bytes : inProcesses(seeds, [&work](int seed) {
         const Found found = work(seed);
         return std::string(reinterpret_cast<const char*>(found.data()), found.size() * sizeof(Item));
       })) {
    std::memcpy(all.emplace_back(bytes.size() / sizeof(Item)).data(), bytes.data(), bytes.size());
  }
  return all;
}

}  // namespace campaign
