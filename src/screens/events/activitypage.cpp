#include "screens/events/activitypage.h"

#include <map>

namespace qv::activitys {

namespace {
std::map<std::string, MakePage> pages;
}

void registerPage(const std::string& name, MakePage make) {
  pages[name] = std::move(make);
}

std::shared_ptr<ActivityPage> makePage(const std::string& name) {
  auto found = pages.find(name);
  return found == pages.end() ? nullptr : found->second();
}

}  // namespace qv::activitys
