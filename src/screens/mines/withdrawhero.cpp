/*
 * Sends the hero's id in an "excavate" message, attaches it to the request as data, and passes the
 * reply's success on to the callback.
 */
#include "screens/mines/withdrawhero.h"

#include "net/request.h"
#include "net/requestdata.h"

namespace qv::ui {

void doWithDrawHero(int hero, std::function<void(bool success)> callback) {
  auto message = upmsg("excavate");
  message["_withdraw_excavate_hero"]["_hero_id"] = hero;
  send(std::move(message), "excavate",
       {.data = WithdrawHero{hero},
        .handler = [callback = std::move(callback)](const Reply& reply) { callback(reply.success); }});
}

}  // namespace qv::ui
