#pragma once

#include <chrono>
#include <string>
#include <string_view>

// Measurements print one line each: name, value, unit.
namespace bench {

void report(std::string_view name, double value, std::string_view unit);

// What never came about is quickly done: unless it was reached, the measurement ends with an error.
void expectReached(bool reached, const std::string& what);

// How many seconds the call takes.
template <typename Call>
double secondsOf(Call&& call) {
  auto start = std::chrono::steady_clock::now();
  call();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// One function a room, in a file of its name; main.cpp lists them.
void start();
void memory();
void core();
void battle();
void worker();
void engine();
void drawing();
void sound();
void ui();
void battleScreen();
void hub();
void campaign();
void town();
void mines();
void mail();
void heroes();
void bag();
void tasks();
void practice();

}  // namespace bench
