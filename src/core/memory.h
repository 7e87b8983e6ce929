#pragma once

#include <map>
#include <memory>
#include <typeindex>

namespace qv {

// One object of each type that somebody asks for, made when he first does. They end together.
class Memory {
 public:
  template <typename Type>
  Type& get() {
    std::shared_ptr<void>& place = objects[typeid(Type)];
    if (!place) place = std::make_shared<Type>();
    return *static_cast<Type*>(place.get());
  }

 private:
  std::map<std::type_index, std::shared_ptr<void>> objects;
};

// What modules keep from the start of the game to its end, in the thread that runs it.
Memory& gameMemory();

// What a module keeps there: duringGame<Commands>(). A static outlives the game, which can start again within
// the same program: it is right for what belongs to the program or the device. What belongs to the player is
// `player.remembered`.
template <typename Type>
Type& duringGame() {
  return gameMemory().get<Type>();
}

}  // namespace qv
