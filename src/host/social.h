#pragma once

#include <string>

// Networks of friends, which only phones have. Nothing happens on a desktop.
namespace host {

void KorvaxGoogleConnect(int storeKind);
void KorvaxConnectFacebook();
void KorvaxDisconnectFacebook();
bool KorvaxIsFacebookConnected();
// A command of one kind of store, such as "checkAntiAddiction", with a JSON text.
void KorvaxAndroidExtra(const std::string& command, const std::string& json);

}  // namespace host
