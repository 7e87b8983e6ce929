#include "ui/news.h"

#include <algorithm>
#include <vector>

#include "engine/director.h"
#include "host/protect.h"
#include "ui/ontop.h"

namespace qv {

namespace {

struct Untold {
  News news;
  std::weak_ptr<Node> place;  // on its screen, with which it goes
  std::function<NodePtr()> open;
};

// Both outlive every screen: some close only as the program ends.
std::vector<Untold>& untold() {
  static auto& all = *new std::vector<Untold>;
  return all;
}

std::vector<std::weak_ptr<Node>>& told() {
  static auto& all = *new std::vector<std::weak_ptr<Node>>;
  return all;
}

// What is closing may already lead on to the next.
bool isTelling() {
  std::erase_if(told(), [](const auto& open) { return open.expired(); });
  return std::ranges::any_of(told(), [](const auto& open) {
    const NodePtr node = open.lock();
    return isOnTop(node) && isOnScreen(node);
  });
}

void tellNext() {
  std::erase_if(untold(), [](const Untold& news) { return news.place.expired(); });
  while (!isTelling()) {
    const auto next =
        std::ranges::find_if(untold(), [](const Untold& news) { return isOnScreen(news.place.lock()); });
    if (next == untold().end()) return;
    const auto open = std::move(next->open);
    next->place.lock()->removeFromParent();
    untold().erase(next);
    host::protect([&] {
      const NodePtr node = open();
      if (!node) return;
      told().push_back(node);
      const auto end = make<Node>();
      end->setNodeEventHandler([](engine::NodeEvent event) {
        if (event == engine::NodeEvent::Exit) tellNext();
      });
      node->addChild(end);
    });
  }
}

}  // namespace

void tellNews(News news, std::function<NodePtr()> open) {
  const NodePtr screen = engine::director().topScene();
  if (!screen) return;
  // What the player has closed may have led him away before this had its turn; it is told when he is back.
  const auto place = make<Node>();
  screen->addChild(place);
  place->setNodeEventHandler([](engine::NodeEvent event) {
    if (event == engine::NodeEvent::Enter) tellNext();
  });
  const auto later = std::ranges::find_if(untold(), [&](const Untold& other) { return other.news > news; });
  untold().insert(later, {news, place, std::move(open)});
  // What has led to an opening is told first, though it may be heard of later within the same answer.
  if (news == News::opening) {
    screen->run(engine::call(tellNext));
  } else {
    tellNext();
  }
}

}  // namespace qv
