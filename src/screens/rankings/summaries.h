#pragma once

#include "core/message.h"
#include "ui/popwindow.h"

namespace qv::ui::rankings {

// Who stands in a row of the rankings. A tap beside the card closes it.
class SummaryCard : public PopWindow {
 protected:
  explicit SummaryCard(const std::string& layout);
};

class PlayerSummary : public SummaryCard {
 public:
  // A `user_summary`.
  explicit PlayerSummary(const Message& summary);
};

class GuildSummary : public SummaryCard {
 public:
  // A `guild_summary`.
  GuildSummary(int rank, const Message& summary);
};

}  // namespace qv::ui::rankings
