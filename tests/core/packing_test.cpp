/*
 * Checks how small numbers are packed into one 32-bit word, how a number is written as four bytes,
 * and which numbers the battle generator draws. Fields are given from the highest bits to the
 * lowest.
 */
#include "core/packing.h"

#include <gtest/gtest.h>

#include "core/random.h"
#include "host/log.h"
#include "host/protect.h"

using namespace qv;

TEST(Packing, WordsKeepTheirFields) {
  // 3 * 1024 + 101 = 3173: the id has the low ten bits, the amount lies above.
  EXPECT_EQ(packItem(101, 3), 3173);
  EXPECT_EQ(analyzeItem(3173).id, 101);
  EXPECT_EQ(analyzeItem(3173).amount, 3);
  EXPECT_EQ(splitbits(3173, 11, 10), (std::array{3, 101}));
  EXPECT_EQ(bits(3173, 5, 0), 0);
  // 32768 shifted by 16 sets the sign bit, so the word is negative, but splitting gives 32768
  // back.
  std::int32_t word = makebits(16, 32768, 16, 1);
  EXPECT_EQ(word, INT32_MIN + 1);
  EXPECT_EQ(splitbits(word, 16, 16), (std::array{32768, 1}));
}

TEST(Packing, AValueThatIsTooWideIsReportedAndSpills) {
  std::vector<std::string> failures;
  host::setFailureHandler([&](const std::string& message) { failures.push_back(message); });
  // 1024 needs eleven bits and runs into the amount: 1024 + 1024 = 2048.
  EXPECT_EQ(packItem(1024, 1), 2048);
  makebits(3, -1);
  host::setFailureHandler({});
  EXPECT_EQ(failures, std::vector<std::string>(2, "value out of bit boundry"));
}

TEST(Packing, WritesFourBytes) {
  host::setLogSink([](std::string_view) {});
  EXPECT_EQ(int_to_bytes(35), std::string("\x23\0\0\0", 4));
  EXPECT_EQ(int_to_bytes(35, "big"), std::string("\0\0\0\x23", 4));
  EXPECT_EQ(int_to_bytes(-1, "", true), "\xFF\xFF\xFF\xFF");
  // Without the third argument the sign is lost and 5 is written.
  EXPECT_EQ(int_to_bytes(-5), std::string("\x05\0\0\0", 4));
  EXPECT_THROW(int_to_bytes(std::int64_t{1} << 32), std::out_of_range);
  host::setLogSink({});
}

TEST(BattleRandom, DrawsTheStatedSequence) {
  BattleRandom random;
  std::vector<std::string> log;
  random.log = [&](const std::string& line) { log.push_back(line); };
  random.srand(1);
  // The next two draws are each 3125 times the one before: 0.00000009095, 0.00028422, 0.88818.
  EXPECT_EQ(random.rand(), 9.094947025934914e-08);
  EXPECT_EQ(random.rand(), 0.0002842170945604661);
  EXPECT_EQ(random.rand(), 0.8881784205014565);
  EXPECT_EQ(log[0], "srand(1)");
  EXPECT_EQ(log[1], "Rand:9.0949470259349e-08");
  random.log = {};
  random.srand(-7);
  EXPECT_GT(random.rand(), 0);
  random.srand(34359738337);
  EXPECT_EQ(random.rand(), 0);
}
