/*
 * Checks how the host layer keeps data in files: a key-value store, whole-file writes, a device
 * name, settings and cached file content. The tests put sound, damaged or blocked files into the
 * folder of a TestDevice and read the outcome back through a second object or straight from disk.
 * Where time matters it is handed in as a number, so no test has to wait.
 */
#include <gtest/gtest.h>

#include "host/fromfiles.h"
#include "host/preferences.h"
#include "host/settings.h"
#include "host/signin.h"
#include "support/testdevice.h"

namespace {

TEST(Preferences, KeepWhatWasStored) {
  TestDevice device;
  auto file = device.folder / "store.json";
  {
    // The scope ends the first store before the second opens the file. No update is called here,
    // so it is the destructor that has to save.
    host::Preferences store(file);
    store.setText("name", "M\xC3\xBCller \"x\"\n");
    store.setFlag("story", true);
    store.setNumber("level", -3);
  }
  host::Preferences store(file);
  EXPECT_EQ(store.text("name"), "M\xC3\xBCller \"x\"\n");
  EXPECT_TRUE(store.flag("story"));
  EXPECT_EQ(store.number("level"), -3);
  // A number asked for as text gives the same empty string as a key that was not set.
  EXPECT_EQ(store.text("level"), "");
  EXPECT_EQ(store.text("nothing"), "");
}

TEST(Preferences, ChangesReachTheFileAfterASecond) {
  TestDevice device;
  auto file = device.folder / "store.json";
  host::Preferences store(file);
  store.setText("a", "b");
  // The first update after a change starts the wait, here at 10. At 10.5 nothing is on disk yet,
  // at 11 the second is over and the file is there although the store still lives.
  store.update(10);
  store.update(10.5);
  EXPECT_FALSE(std::filesystem::exists(file));
  store.update(11);
  EXPECT_EQ(host::Preferences(file).text("a"), "b");
}

TEST(Preferences, AFailedWriteIsTriedAgain) {
  TestDevice device;
  auto file = device.folder / "store.json";
  std::filesystem::create_directories(file.string() + ".new/inside");
  host::Preferences store(file);
  store.setText("a", "b");
  // Fifty updates, from 10 to 59, may leave one log entry between them, however often the write
  // fails. By 75 another try must be due.
  for (double now = 10; now < 60; now++) store.update(now);
  EXPECT_EQ(device.log.size(), 1u);
  std::filesystem::remove_all(file.string() + ".new");
  store.update(75);
  EXPECT_EQ(host::Preferences(file).text("a"), "b");
}

TEST(Preferences, AFileThatCannotBeReadIsKept) {
  TestDevice device;
  auto file = device.folder / "store.json";
  host::writeFile(file, "{\"a\": \"b");
  {
    host::Preferences store(file);
    store.setText("c", "d");
  }
  // The cut-off JSON is moved aside byte for byte before the new store takes over the old name.
  EXPECT_EQ(host::readFile(file.string() + ".unreadable1"), "{\"a\": \"b");
  EXPECT_EQ(host::Preferences(file).text("c"), "d");
  EXPECT_EQ(device.log.size(), 1u);
}

TEST(Files, AFailedWriteLeavesTheOldContent) {
  TestDevice device;
  auto file = device.folder / "deep" / "file";
  // The folder "deep" has to be made by writeFile itself.
  EXPECT_TRUE(host::writeFile(file, "old"));
  // The new content cannot be prepared, since its place is taken by a folder.
  std::filesystem::create_directories(file.string() + ".new/inside");
  EXPECT_FALSE(host::writeFile(file, "new"));
  EXPECT_EQ(host::readFile(file), "old");
  EXPECT_EQ(host::readFile(device.folder), std::nullopt);
}

TEST(DeviceName, IsMadeUpOnceAndNeverWrittenOver) {
  TestDevice device;
  const auto ask = [] {
    // Dropping the name held in memory sends the next call to the file, as a fresh start would.
    host::device().id.reset();
    return host::KorvaxGetDeviceID();
  };
  const std::string name = ask();
  EXPECT_EQ(name.size(), 32u);
  EXPECT_EQ(ask(), name);
  // Two bytes are no device name. The answer is then empty, and the file stays as it is instead of
  // getting a new name.
  host::writeFile(device.folder / "device", "\x01\x02");
  EXPECT_EQ(ask(), "");
  EXPECT_EQ(host::readFile(device.folder / "device"), "\x01\x02");
}

TEST(Settings, ComeFromTheEnvironmentOrTheFile) {
  TestDevice device;
  // The value begins after the first equals sign, so "a=b" survives. Spaces and the carriage
  // return are cut off, and an empty value counts as not set.
  host::writeFile(device.folder / "settings", "# mail\n mail = a=b \r\nempty =\nuser = file\n");
  setenv("QV_USER", "environment", 1);
  EXPECT_EQ(host::setting("mail"), "a=b");
  EXPECT_EQ(host::setting("empty"), std::nullopt);
  EXPECT_EQ(host::setting("user"), "environment");
  unsetenv("QV_USER");
  EXPECT_EQ(host::setting("user"), "file");
}

TEST(Settings, APortIsANumberOrNamedAsWrong) {
  const TestDevice device;
  EXPECT_EQ(host::accountServerPort(), 20000);
  // Among these are 65536, one more than the highest port, and 99999999999, which does not fit
  // into 32 bits.
  for (const char* wrong : {"x", "20000x", "0", "65536", "99999999999", "-1"}) {
    host::writeFile(device.folder / "settings", "account_server_port = " + std::string(wrong));
    try {
      host::accountServerPort();
      ADD_FAILURE() << wrong;
    } catch (const std::runtime_error& refusal) {
      EXPECT_NE(std::string(refusal.what()).find("account_server_port"), std::string::npos);
    }
  }
}

TEST(FromFiles, GoOnWithWhatWasThereWhenTheNewCannotBeRead) {
  static int file = 1;
  host::FromFiles<int> content([] { return file > 0 ? file : throw std::runtime_error("unreadable"); });
  // This reference is held over two readings and must still show 1 at the end, so replaced content
  // has to stay alive.
  const int& former = content.get();
  file = 2;
  EXPECT_EQ(content.get(), 1);
  host::readFilesAgain();
  EXPECT_EQ(content.get(), 2);
  file = 0;
  host::readFilesAgain();
  // A failed reading is reported once. The next call goes on with the 2 read before.
  EXPECT_THROW(content.get(), std::runtime_error);
  EXPECT_EQ(content.get(), 2);
  EXPECT_EQ(former, 1);
}

}  // namespace
