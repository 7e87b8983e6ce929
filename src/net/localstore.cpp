#include "net/localstore.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "event/event.h"
#include "host/cipher.h"
#include "host/device.h"
#include "host/files.h"
#include "host/log.h"
#include "host/secrets.h"
#include "host/settings.h"
#include "host/store.h"
#include "net/request.h"
#include "player/session.h"

namespace qv::localstore {

namespace {

namespace fs = std::filesystem;

// Receipts that the server is just looking at.
struct UnderWay {
  std::set<fs::path> files;
};
std::set<fs::path>& underWay() {
  return player.remembered<UnderWay>().files;
}

std::string randomName() {
  std::random_device dice;
  std::string name;
  for (int part = 0; part < 4; ++part) {
    char digits[9];
    std::snprintf(digits, sizeof digits, "%08x", dice());
    name += digits;
  }
  return name;
}

std::string key() {
  return host::sharedSecret("store.key");
}

// Servers number their players alike.
fs::path folderOf(std::int64_t user) {
  const fs::path all = host::writableFolder() / "receipts";
  const fs::path own = all / (session().server + "-" + std::to_string(user));
  // Receipts of an earlier version name no server; whoever signs in first with that number has paid for them.
  std::error_code none;
  fs::rename(all / std::to_string(user), own, none);
  return own;
}

// In the order of the payments: some products are sold only after others.
std::vector<fs::path> receiptsOf(std::int64_t user) {
  std::vector<fs::path> files;
  std::error_code missing;
  for (const auto& entry : fs::directory_iterator(folderOf(user), missing)) {
    if (entry.path().extension() == ".receipt") files.push_back(entry.path());
  }
  std::sort(files.begin(), files.end());
  return files;
}

bool writeReceipt(const host::Purchase& purchase) {
  const std::int64_t user = std::atoll(purchase.userId.c_str());
  char time[24];
  std::snprintf(time, sizeof time, "%016.0f", host::KorvaxTime().million * 1000);
  const std::string transaction = std::string(time) + "-" + randomName();
  Message payment("up", "payment");
  payment["_transaction"] = transaction;
  payment["_puid"] = getPuid();
  payment["_product"] = std::atoll(purchase.productId.c_str());
  payment["_price"] = purchase.price;
  return host::writeFile(folderOf(user) / (transaction + ".receipt"), seal(payment));
}

// An answer is the end of the receipt, whatever it says: for what the server refuses the store takes no
// money. Without one it is handed over again after the next sign-in.
void handOver(const fs::path& file) {
  std::optional<std::string> receipt = host::readFile(file);
  if (!receipt) return;
  Message message = upmsg("store_receipt");
  message["_receipt"] = *receipt;
  underWay().insert(file);
  send(std::move(message), "store_receipt",
       {.apply =
            [file](const Reply& reply) {
              host::KorvaxLog("payment " + file.stem().string() + ": " + reply.result());
              std::error_code gone;
              fs::remove(file, gone);
              host::reportPayment();
            },
        .ended = [file](bool) { underWay().erase(file); }});
}

void handOverAll() {
  for (const fs::path& file : receiptsOf(getUserid())) {
    if (underWay().contains(file)) continue;
    handOver(file);
    if (host::setting("payment") == "twice") handOver(file);
  }
}

void pay(const host::Purchase& purchase) {
  const std::string trouble = host::setting("payment").value_or("");
  if (trouble == "fail" || !writeReceipt(purchase)) {
    host::KorvaxLog("the payment for " + purchase.productId + " did not go through");
    return host::reportPayment();
  }
  const double delay = std::atof(trouble.c_str());
  delay > 0 ? void(ListenTimer(Timer::Once(delay), handOverAll)) : handOverAll();
}

}  // namespace

void load() {
  host::setStore({.pay = pay, .signedIn = handOverAll});
}

std::string seal(const Message& payment) {
  return host::mycrypto::encrypt(payment.serialize(), key());
}

std::optional<Message> open(std::string_view receipt) {
  const std::optional<std::string> bytes = host::mycrypto::decrypt(receipt, key());
  return bytes ? Message::parse("up", "payment", *bytes) : std::nullopt;
}

}  // namespace qv::localstore
