/*
 * Notes the requests and their arguments through `recordCall` and does nothing else. Whether
 * Facebook is connected is answered with false, and that question is not noted.
 */
#include "host/social.h"

#include "host/record.h"

namespace host {

void KorvaxGoogleConnect(int storeKind) {
  recordCall("KorvaxGoogleConnect", {std::to_string(storeKind)});
}
void KorvaxConnectFacebook() {
  recordCall("KorvaxConnectFacebook");
}
void KorvaxDisconnectFacebook() {
  recordCall("KorvaxDisconnectFacebook");
}
bool KorvaxIsFacebookConnected() {
  return false;
}

void KorvaxAndroidExtra(const std::string& command, const std::string& json) {
  recordCall("KorvaxAndroidExtra", {command, json});
}

}  // namespace host
