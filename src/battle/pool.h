#pragma once

#include <cstddef>
#include <memory>
#include <new>
#include <utility>
#include <vector>

namespace qv::battle {

// Makes the objects of one battle. They stay where they are until `clear`, so anybody in the battle may point
// at them, and the next battle uses the same memory.
template <typename Object>
class Pool {
 public:
  Pool() = default;
  Pool(const Pool&) = delete;
  Pool& operator=(const Pool&) = delete;
  ~Pool() { clear(); }

  template <typename... Arguments>
  Object& make(Arguments&&... arguments) {
    if (count == blocks.size() * blockSize) blocks.push_back(std::make_unique<Block>());
    Object* object = new (place(count)) Object(std::forward<Arguments>(arguments)...);
    ++count;
    return *object;
  }

  void clear() {
    while (count > 0) std::launder(reinterpret_cast<Object*>(place(--count)))->~Object();
  }

 private:
  static constexpr size_t blockSize = 16;
  struct Block {
    alignas(Object) std::byte room[blockSize][sizeof(Object)];
  };
  std::byte* place(size_t index) { return blocks[index / blockSize]->room[index % blockSize]; }

  std::vector<std::unique_ptr<Block>> blocks;
  size_t count = 0;
};

}  // namespace qv::battle
