/*
 * Asks the server to let the player leave his guild; guilds::leave runs only after a success, so a
 * refused request changes nothing locally.
 */
#include "screens/guild/exitguild.h"

#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "player/guilds.h"
#include "ui/toast.h"

namespace qv {

void exitGuild() {
  auto message = upmsg("guild");
  message["_leave"].makeRecord();
  send(std::move(message), "guild", Owner(), [](const Reply& reply) {
    if (!reply.success) return;
    showToast(T(LSTR("GUILD.HAS_LEFT_OUT_THE_GUILD")));
    guilds::leave(player);
  });
}

}  // namespace qv
