// The messages between client and servers, data/schema.

#include <filesystem>
#include <regex>

#include "check.h"
#include "core/message.h"
#include "host/files.h"

void checkSchema(Report& report) {
  static const std::regex type("message (\\w+)");
  for (const auto& file : std::filesystem::directory_iterator(host::packagedFolder() / "schema")) {
    const std::string text = host::readFile(file.path()).value_or("");
    std::smatch first;
    report.expect(std::regex_search(text, first, type),
                  "data/schema/" + file.path().filename().string() + ": holds no message");
    // The first message of a file compiles it all.
    try {
      if (!first.empty()) qv::Message(file.path().stem().string(), first[1].str());
    } catch (const std::exception& mistake) {
      report.mistake(std::string("data/") + mistake.what());
    }
  }
}
