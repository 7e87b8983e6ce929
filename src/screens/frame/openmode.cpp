/*
 * Asks the server about a mode and opens its screen with the answer; a mode without a screen skips
 * the request, and `ended` runs at once.
 */
#include "screens/frame/openmode.h"

#include "ui/openscreen.h"
#include "view/app.h"

namespace qv::ui {

namespace {

struct Panel {
  const char* request;
  FieldName part;
  const char* screen;
};
// Indexed by the value of `ServerMode`, so the rows must keep the order arena, crusade, guild.
constexpr Panel panels[] = {
    {"ladder", "_open_panel", "pvp"}, {"tbc", "_open_panel", "crusade"}, {"guild", "_open_pannel", "guild"}};

}  // namespace

void openServerMode(ServerMode mode, const Owner& owner, std::function<void()> ended) {
  const Panel& panel = panels[static_cast<size_t>(mode)];
  if (!hasScreen(panel.screen)) {
    openScreen(panel.screen);
    if (ended) ended();
    return;
  }
  Message message = upmsg(panel.request);
  message[panel.part].makeRecord();
  send(std::move(message), panel.request,
       {.owner = owner,
        .handler = whileHere(
            [screen = panel.screen](const Reply& reply) { openScreen(screen, reply.record.value()); }),
        .ended = [ended = std::move(ended)](bool) {
          if (ended) ended();
        }});
}

}  // namespace qv::ui
