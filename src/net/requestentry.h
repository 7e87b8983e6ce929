#pragma once

#include <memory>
#include <string>

#include "core/message.h"
#include "host/device.h"
#include "host/log.h"
#include "net/request.h"

// The open requests, as the dispatcher sees them.
namespace qv {

// One request that the server still owes an answer, with all that belongs to it.
class RequestEntry {
 public:
  RequestEntry(std::string type, std::string key, Request request)
      : type(std::move(type)), key(std::move(key)), request(std::move(request)) {}

  // The data that the request carries, or nullptr when it carries none.
  template <typename Data>
  const Data* data() const {
    if (!request.data.has_value()) return nullptr;
    const Data* found = std::any_cast<Data>(&request.data);
    if (!found)
      host::KorvaxLog("[requestentry.h|data]: the request " + type +
                      " carries other data than its reply needs");
    return found;
  }

  // Hands the reply to whoever asked, and ends the request. Later calls do nothing.
  void answer(const Reply& reply);
  // Ends the request without a reply. Later calls do nothing.
  void drop();
  bool isOver() const { return over; }
  bool pays() const { return request.pays; }
  const std::string& purpose() const { return request.purpose; }
  // True when the reply changes the player model by what the request carries.
  bool books() const { return request.data.has_value() || request.apply; }

  // Seconds since it was first sent.
  double age() const { return host::KorvaxTime().million - sentAt; }

  const std::string type;
  const std::string key;  // of the reply, see `net/replykeys.h`

 private:
  Request request;
  bool over = false;
  const double sentAt = host::KorvaxTime().million;
};
using RequestEntryPtr = std::shared_ptr<RequestEntry>;

// Takes the oldest request that a reply of that key answers off the list, or gives nullptr when nobody asked.
// `answered` says that the envelope has answered a request already: what rode on that one is no other's
// reply.
RequestEntryPtr takeEntry(const std::string& key, const Message& envelope, bool answered = false);
// Drops the oldest request of all: the server refused one without saying which.
void dropOldestEntry();

// A sign-in has been answered: with the whole record, or there is nobody to have one.
void endCatchUp();

// Delayed messages whose reply the envelope carries need not ride any longer.
void endDelayed(std::string_view type);
// One still rides: the server may not have heard of it.
bool isDelayed(std::string_view type);

// Handles everything that a `down_msg` carries, in the one fixed order.
void dispatch(const Message& message);

}  // namespace qv
