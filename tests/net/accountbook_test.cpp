/*
 * Drives the account book directly, without a network: creating accounts, signing in by password
 * or token, guests, binding a guest to an address, password letters and clearing out. Most tests
 * share a fixture whose clock is a plain number they move by hand. Those that need files open
 * books on the folder of a TestDevice, one after another, so that what one book wrote is what the
 * next one finds.
 */
#include "practice/accountbook.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "host/files.h"
#include "host/secrets.h"
#include "support/testdevice.h"

namespace practice {
namespace {

using qv::AccountError;

TEST(Email, WhatAnAccountMayHave) {
  for (const char* good :
       {"a@b.cd", "Anna_1@mail.example.org", "anna-lena.schmidt+game@example.org", "a@b.c.d.e"})
    EXPECT_TRUE(qv::isRightEmail(good)) << good;
  for (const char* bad : {"", "a@b.c", "nobody", "@bb.cde", "a b@cc.de", "a\nb@cc.de", "<a>@cc.de", "abc@def",
                          "a@b.c.d.e.f", "a@b..cd", "a@.bcd", "a@bcd.", "a@b@cd.e"}) {
    EXPECT_FALSE(qv::isRightEmail(bad)) << bad;
  }
  EXPECT_TRUE(qv::canGetMail("anna@post.xn--p1ai"));
  // Looks like an address with a password run into it. The digit at its end is no fault in itself,
  // as the xn-- ending above shows.
  EXPECT_FALSE(qv::canGetMail("anna@example.orgsecret7"));
}

// The book reads the time through a lambda that looks at the fixture's now on each call, so a test
// moves the clock by assigning to it. The number must stay declared before the book, since members
// are set up in that order and the book may ask for the time at once.
class AccountBookTest : public testing::Test {
 protected:
  std::int64_t now = 1'000'000;
  AccountBook book{{{}, [this] { return now; }, 4}};
  const std::string secret = host::randomSecret();
};

TEST_F(AccountBookTest, OnlyTheRightPasswordOpensAnAccount) {
  const auto anna = book.create("anna@az.example.org", "secret");
  ASSERT_EQ(anna.error, AccountError::none);
  EXPECT_TRUE(book.isProven(anna.name, anna.token));
  EXPECT_FALSE(book.isProven(anna.name, ""));
  // Capitals make no difference in an address, so this one is already taken.
  EXPECT_EQ(book.create("ANNA@AZ.example.org", "others").error, AccountError::taken);
  EXPECT_EQ(book.create("no address", "others").error, AccountError::unfit);
  // Five letters are too few, while the six of "secret" are enough.
  EXPECT_EQ(book.create("otto@example.org", "short").error, AccountError::unfit);
  // A line break in an address could add a header of its own to a letter sent there.
  EXPECT_EQ(book.create("otto@example.org\nBcc: all", "secret").error, AccountError::unfit);
  EXPECT_EQ(book.login("otto@example.org", "secret").error, AccountError::unknownAddress);
  EXPECT_EQ(book.login("anna@az.example.org", "Secret").error, AccountError::wrongPassword);
  EXPECT_EQ(book.login("Anna@az.example.org", "secret").name, anna.name);
  // A token belongs to one player.
  const auto otto = book.create("otto@example.org", "secret");
  EXPECT_FALSE(book.isProven(anna.name, otto.token));
  // Given a number instead of an address, login expects a token. One that belongs to another
  // player is reported as unknown, not as a wrong password.
  EXPECT_EQ(book.login(anna.uin, otto.token).error, AccountError::tokenUnknown);
}

TEST_F(AccountBookTest, GuessingGetsSlower) {
  book.create("anna@example.org", "secret");
  int guesses = 0;
  // One guess a second for an hour makes 3600 tries. Those answered with wrongPassword were really
  // compared, and they must stay below 30; the rest are turned away unread.
  for (const std::int64_t end = now + 3600; now < end; ++now) {
    if (book.login("anna@example.org", "guess").error == AccountError::wrongPassword) ++guesses;
  }
  EXPECT_LT(guesses, 30);
  // During the wait even the right password is refused, otherwise the answer would tell a guesser
  // that he has hit it.
  EXPECT_EQ(book.login("anna@example.org", "secret").error, AccountError::tooManyTries);
  now += 300;
  EXPECT_EQ(book.login("anna@example.org", "secret").error, AccountError::none);
  // The login before has wiped out the count, so a single slip costs no new wait.
  EXPECT_EQ(book.login("anna@example.org", "guess").error, AccountError::wrongPassword);
  EXPECT_EQ(book.login("anna@example.org", "secret").error, AccountError::none);
}

TEST_F(AccountBookTest, WhoGuessesLocksNobodyElseOut) {
  const auto anna = book.create("anna@example.org", "secret", "her device");
  // The third argument tells where a try comes from. Ten wrong guesses close the account to that
  // place alone; the owner's device still gets in, and so does a change of password proven by her
  // token.
  for (int guess = 0; guess < 10; ++guess) book.login("anna@example.org", "guess", "another device");
  EXPECT_EQ(book.login("anna@example.org", "secret", "another device").error, AccountError::tooManyTries);
  EXPECT_EQ(book.login("anna@example.org", "secret", "her device").error, AccountError::none);
  EXPECT_EQ(book.changePassword(anna.uin, anna.token, "secret", "better!"), AccountError::none);
}

TEST_F(AccountBookTest, AClockThatWasAheadLocksNobodyOut) {
  book.create("anna@example.org", "secret");
  // The guesses are noted a year in the future before the clock is set right. Compared naively,
  // the wait would last that year; it must hold now and still be over 300 seconds later.
  now += 365 * 86400;
  for (int guess = 0; guess < 10; ++guess) book.login("anna@example.org", "guess");
  now -= 365 * 86400;
  EXPECT_EQ(book.login("anna@example.org", "secret").error, AccountError::tooManyTries);
  now += 300;
  EXPECT_EQ(book.login("anna@example.org", "secret").error, AccountError::none);
}

TEST_F(AccountBookTest, TokensEnd) {
  const auto first = book.create("anna@example.org", "secret");
  const auto second = book.login("anna@example.org", "secret");
  // Signing in by token hands back the same token, while a login by password, as for the second
  // one, makes a new one.
  EXPECT_EQ(book.login(first.uin, first.token).token, first.token);
  EXPECT_EQ(book.logout(first.uin, first.token), AccountError::none);
  EXPECT_FALSE(book.isProven(first.name, first.token));
  EXPECT_TRUE(book.isProven(first.name, second.token));
  // Use prolongs a token: with a login each day it lives through sixty days, though thirty idle
  // days end it below.
  for (int day = 0; day < 60; ++day) {
    now += 86400;
    EXPECT_EQ(book.login(first.uin, second.token).error, AccountError::none) << day;
  }
  now += 30 * 86400;
  EXPECT_FALSE(book.isProven(first.name, second.token));
  // An expired token is told apart from an unknown one, even after isProven has already refused
  // it.
  EXPECT_EQ(book.login(first.uin, second.token).error, AccountError::tokenExpired);
}

TEST_F(AccountBookTest, WhoSignsInWithoutEndHasOnlyHisLastTokens) {
  const auto first = book.guest("player", secret), other = book.guest("other", secret);
  std::vector<std::string> tokens;
  // Each sign-in makes another token, 200 for this player. Between 20 and 100 may remain, the
  // newest among them and the first one not.
  for (int times = 0; times < 200; ++times) tokens.push_back(book.guest("player", secret).token);
  const auto holding =
      std::ranges::count_if(tokens, [&](const std::string& token) { return book.isProven("player", token); });
  EXPECT_GE(holding, 20) << "a player with many devices";
  EXPECT_LE(holding, 100);
  EXPECT_TRUE(book.isProven("player", tokens.back()));
  EXPECT_FALSE(book.isProven("player", first.token));
  // The limit counts for each player separately, so the crowd of tokens pushes out nothing of the
  // other's.
  EXPECT_TRUE(book.isProven("other", other.token));
}

TEST_F(AccountBookTest, ANewPasswordSignsOutTheOthers) {
  const auto here = book.create("anna@example.org", "secret");
  const auto there = book.login("anna@example.org", "secret");
  // The three refused changes must alter nothing: the fourth still succeeds with the old password
  // and the same token.
  EXPECT_EQ(book.changePassword(here.uin, here.token, "wrong", "better!"), AccountError::wrongPassword);
  EXPECT_EQ(book.changePassword(here.uin, here.token, "secret", "short"), AccountError::weakPassword);
  EXPECT_EQ(book.changePassword(here.uin, "no token", "secret", "better!"), AccountError::tokenUnknown);
  EXPECT_EQ(book.changePassword(here.uin, here.token, "secret", "better!"), AccountError::none);
  // Whoever changes the password stays signed in where he did it, and his other tokens end.
  EXPECT_TRUE(book.isProven(here.name, here.token));
  EXPECT_FALSE(book.isProven(here.name, there.token));
}

TEST_F(AccountBookTest, AGuestBelongsToItsDevice) {
  // The first call makes the guest. After that the name opens with the same secret alone, and
  // another secret finds it taken.
  const auto guest = book.guest("player", secret);
  ASSERT_EQ(guest.error, AccountError::none);
  EXPECT_EQ(guest.name, "player");
  EXPECT_EQ(book.guest("player", secret).uin, guest.uin);
  EXPECT_EQ(book.guest("player", host::randomSecret()).error, AccountError::taken);
  EXPECT_EQ(book.guest("", secret).error, AccountError::unfit);
  EXPECT_EQ(book.guest(std::string(101, 'x'), secret).error, AccountError::unfit)
      << "no game server takes it";
  EXPECT_EQ(book.guest("123456789", secret).error, AccountError::unfit) << "the name of an account";

  EXPECT_EQ(book.bind(guest.uin, "no token", "anna@example.org", "secret").error, AccountError::tokenUnknown);
  // Binding adds an address and a password to the guest but keeps his name and number, so what
  // hangs on them stays his.
  EXPECT_EQ(book.bind(guest.uin, guest.token, "anna@example.org", "secret").name, "player");
  EXPECT_EQ(book.bind(guest.uin, guest.token, "otto@example.org", "secret").error, AccountError::taken);
  // Who never heard of it still has his team, and may ask again.
  EXPECT_EQ(book.guest("player", secret).uin, guest.uin);
  // The same request again, capitals aside, is answered like the first, which helps when that
  // reply was lost. With another password it is refused.
  EXPECT_EQ(book.bind(guest.uin, guest.token, "Anna@example.org", "secret").uin, guest.uin);
  EXPECT_EQ(book.bind(guest.uin, guest.token, "anna@example.org", "another").error, AccountError::taken);
  // The first login by address proves that the binding has arrived. From then on the device's
  // secret no longer opens the account, though it still did a few lines above.
  EXPECT_EQ(book.login("anna@example.org", "secret").uin, guest.uin);
  EXPECT_EQ(book.guest("player", secret).error, AccountError::taken);
}

TEST(AccountBook, ALetterHoldsForAnHourWhoeverAsksForAnother) {
  TestDevice device;
  AccountBook book({device.folder, {}, 4});
  const auto file =
      device.folder / "letters" / (std::to_string(book.create("anna@example.org", "secret").uin) + ".txt");
  // Cuts the ten characters after "with " out of the letter. Without a file, find gives npos, npos
  // + 5 wraps round to 4 and the result is "etter", which the logins below refuse.
  const auto password = [&] {
    const std::string letter = host::readFile(file).value_or("no letter");
    return letter.substr(letter.find("with ") + 5, 10);
  };
  const auto ask = [&] { EXPECT_EQ(book.resetPassword("anna@example.org"), AccountError::none); };
  ask();
  const std::string first = password();
  // Half an hour later a second request leaves the first password valid, and it does not prolong
  // it either: 3600 seconds after the first letter it is wrong.
  device.now += 1800;
  ask();
  EXPECT_EQ(book.login("anna@example.org", first).error, AccountError::none);
  device.now += 1800;
  EXPECT_EQ(book.login("anna@example.org", first).error, AccountError::wrongPassword);
  ask();
  EXPECT_EQ(book.login("anna@example.org", password()).error, AccountError::none);

  // Within the hour a missing letter must be written anew, with a password that works.
  std::filesystem::remove(file);  // he has lost it
  ask();
  EXPECT_EQ(book.login("anna@example.org", password()).error, AccountError::none);
}

TEST(AccountBook, UnusedAccountsFillNoDisk) {
  TestDevice device;
  const std::string secret = host::randomSecret();
  // Stands in for the game's knowledge of who plays; forgetUnused must spare those it names.
  const auto isPlaying = [](const std::string& name) { return name == "anna"; };
  std::string token;
  for (int starts = 0; starts < 3; ++starts) {
    // Each start opens a new book on the same folder. Over three starts 31 guests are made, Anna
    // and thirty of the crowd, where ten may stay.
    AccountBook book({.folder = device.folder, .passwordCost = 4, .mostAccounts = 10});
    if (starts == 0) token = book.guest("anna", secret).token;
    for (int one = 0; one < 10; ++one) {
      book.guest("crowd" + std::to_string(starts) + std::to_string(one), secret);
      book.forgetUnused(isPlaying);
    }
    EXPECT_TRUE(book.isProven("anna", token));
  }
  // The last book is closed by now, so the tables can be counted directly. Ten rows in "token" as
  // well show that the tokens of forgotten accounts go with them.
  Database accounts(device.folder / "accounts.db");
  for (const char* table : {"account", "token"}) {
    auto count = accounts.prepare(std::string("SELECT count(*) FROM ") + table);
    EXPECT_TRUE(count.step());
    EXPECT_EQ(count.integer(0), 10) << table;
  }
}

TEST(AccountBook, NoDamageLocksAnybodyOut) {
  TestDevice device;
  const std::filesystem::path file = device.folder / "accounts.db";
  // The book is a temporary and closed at the end of the statement, so the file read next is
  // complete.
  AccountBook({device.folder, {}, 4}).create("anna@example.org", "secret");
  const std::string sound = host::readFile(file).value();
  // Opening must give back the old account and also allow a new one, since a book that can be read
  // but not written would pass the first check alone. The place in the guest's name keeps the
  // rounds apart, should one find guests of an earlier one.
  const auto expectOpen = [&](const std::string& damaged, size_t place) {
    ASSERT_TRUE(host::writeFile(file, damaged));
    AccountBook book({device.folder, {}, 4});
    EXPECT_EQ(book.login("anna@example.org", "secret").error, AccountError::none) << place;
    EXPECT_EQ(book.guest("player " + std::to_string(place), host::randomSecret()).error, AccountError::none);
  };
  for (size_t page = 0; page < sound.size(); page += 4096) {
    std::string damaged = sound;
    damaged.replace(page, 4096, std::string(4096, '?'));
    expectOpen(damaged, page);
  }
  // Who may write, the file's format and its alphabet, and a function that only those need who write.
  for (const size_t place : {size_t{18}, size_t{47}, size_t{59}, sound.find("digestOf")}) {
    std::string damaged = sound;
    // Turns over the lowest bit of one byte and leaves the rest sound. Should find not meet the
    // name, at throws instead of letting the round pass untested.
    damaged.at(place) ^= 1;
    expectOpen(damaged, place);
  }
  // With an empty file nothing can be saved from accounts.db itself, so Anna has to come back from
  // another source.
  expectOpen("", 0);
}

}  // namespace
}  // namespace practice
