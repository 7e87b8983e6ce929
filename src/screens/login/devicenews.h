#pragma once

#include <string>

// What the device hands to the game whatever screen is open: announcements, going to the background and
// coming back, and errors of its own.
namespace qv {

// Shows the announcements of a JSON document, one below the other; nothing when it is none.
void showAnnouncement(const std::string& fileContent);
// Shows an announcement that is ready text with markup.
void showAnnouncement2(const std::string& annStr);
// Offers to fetch the announcement again.
void showAnnouncementDownloadFailed();

namespace devicenews {
void load();
}  // namespace devicenews

}  // namespace qv
