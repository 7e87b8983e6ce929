/*
 * Shares numbered pieces of work among one thread per core, each with a battle engine of its own.
 * The threads draw from one common counter, so a quick one simply takes more, and the call returns
 * only when all are joined.
 */
#include "tools/campaign/cores.h"

#include <algorithm>
#include <atomic>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

#include "core/datatable.h"

namespace campaign {

void onAllCores(size_t count,
                const std::function<void(qv::battle::BattleEngine& engine, size_t number)>& work) {
  // Tables are read when they are first asked for, so that happens before threads share them.
  const auto tables = qv::battleTables();
  for (const char* name : {"Bots", "hero_equip", "equip", "SkillGroup"}) qv::getDataTable(std::string(name));

  std::atomic<size_t> next = 0;
  std::mutex lock;
  std::exception_ptr error;
  std::vector<std::thread> cores;
  for (unsigned core = 0; core < std::max(1u, std::thread::hardware_concurrency()); ++core) {
    cores.emplace_back([&] {
      try {
        qv::battle::BattleEngine engine(tables);
        // Pieces end in no fixed order, so the work should write only to what belongs to its
        // number.
        for (size_t number; (number = next++) < count;) work(engine, number);
      } catch (...) {
        const std::lock_guard guard(lock);
        error = std::current_exception();
        // Nobody draws another number after this; pieces already begun are still finished.
        next = count;
      }
    });
  }
  for (std::thread& core : cores) core.join();
  if (error) std::rethrow_exception(error);
}

}  // namespace campaign
