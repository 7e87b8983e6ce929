/*
 * Asks the server to take the player out of the guild, then tells him and updates the guild data
 * only when the reply reports success.
 */
#include "screens/settings/exitguild.h"

#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "player/guilds.h"
#include "ui/toast.h"

namespace qv {

void exitGuild() {
  sendPart("guild", "_leave", Value::table(), {.apply = [](const Reply& reply) {
             if (!reply.success) return;
             showToast(T(LSTR("GUILD.HAS_LEFT_OUT_THE_GUILD")));
             guilds::leave(player);
           }});
}

}  // namespace qv
