// Ticks in which nobody dies and nothing is laid or fired take no memory.
#include <cstdlib>
#include <new>

#include "battle/fixture.h"

namespace {
int allocations = 0;
}

// None is inlined: a compiler that sees through one of a pair takes the two for a mismatch.
[[gnu::noinline]] void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  ++allocations;
  return std::malloc(size);
}
[[gnu::noinline]] void* operator new(std::size_t size) {
  if (void* memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
  std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept {
  std::free(memory);
}

namespace qv::battle {

TEST_F(BattleTest, AQuietTickAllocatesNothing) {
  enterArena({hero(1), hero(1)}, {hero(1), hero(1)});
  for (Unit* unit : engine.unit_list) {
    unit->skill("Axe_stun")->pause();
    unit->attribs[Attribute::HP] = unit->hp = 1e6;
  }
  allocations = 0;
  for (int i = 0; i < 400; ++i) engine.tick();
  EXPECT_EQ(allocations, 0);
  EXPECT_GT(engine.getPlayerTotalDamage(), 0);
}

}  // namespace qv::battle
