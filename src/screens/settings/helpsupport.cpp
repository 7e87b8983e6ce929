/*
 * Shows questions with their answers in a panel over the top scene, with buttons that lead to the
 * forum and to a mail about one of five issues. create() keeps one panel in a slot and puts a new
 * one there only when the old one has left the screen. The handlers are built before the panel
 * member that they refer to, so they may use it only when a tap comes, not while they are being
 * built.
 */
#include "screens/settings/helpsupport.h"

#include <memory>

#include "core/localstring.h"
#include "core/memory.h"
#include "core/text.h"
#include "engine/director.h"
#include "host/application.h"
#include "host/settings.h"
#include "net/request.h"
#include "ui/layout/panel.h"
#include "ui/ontop.h"
#include "ui/toast.h"

namespace qv::helpsupport {

namespace {

constexpr double panelZ = 500;
constexpr int questions = 20;
constexpr int lineWidth = 560;
// What a letter can be about, in the order of the buttons.
constexpr const char* issues[] = {"CONFIGURE.ISSUE.PURCHASING", "CONFIGURE.ISSUE.CONNECTION",
                                  "CONFIGURE.ISSUE.OTHER", "CONFIGURE.ISSUE.FEEDBACK",
                                  "CONFIGURE.LOST.ACCOUNT"};

class HelpPanel {
 public:
  explicit HelpPanel(const std::shared_ptr<engine::Scene>& scene)
      : root(make<Layer>()), panel(root, ui::layerList("help", "help"), handlers()) {
    fillList();
    openOnTop(root, panelZ, scene);
  }
  ~HelpPanel() { root->removeFromParent(); }

  bool isShown() const { return root->isRunning(); }

 private:
  ui::PanelLogic handlers();
  void fillList();

  std::shared_ptr<Layer> root;
  ui::Panel panel;
};

std::unique_ptr<HelpPanel>& current() {
  return duringGame<std::unique_ptr<HelpPanel>>();
}

void showForum() {
  const auto page = host::setting("forum_page");
  // Without a forum page in the host's settings the player only reads that it is not open yet.
  page ? host::KorvaxOpenURL(*page) : showToast(T(LSTR("SCREEN.NOT_OPEN_YET")));
}

ui::PanelLogic HelpPanel::handlers() {
  ui::PanelLogic logic;
  // The panel is in the middle of its own touch here, so it only leaves the screen; the next one replaces it.
  logic.leaveBy("closeRuleInfo", [this] {
    leaveTop(root);
    root->removeFromParent();
  });
  logic.on("formusDown", [](int) { showForum(); });
  logic.on("ReportIssue", [this](int) { panel.layer("ruleIssueLayer").setVisible(true); });
  logic.leaveBy("closeIssueInfo", [this] { panel.layer("ruleIssueLayer").setVisible(false); });
  // The buttons count from 1: ReportIssuefunc1 mails about purchasing and ReportIssuefunc5 about a
  // lost account.
  int number = 0;
  for (const char* subject : issues) {
    logic.on("ReportIssuefunc" + std::to_string(++number), [subject](int) {
      if (!host::KorvaxSendMailIssue(T(LSTR(subject)), std::to_string(getUserid()))) {
        showToast(T(LSTR("SCREEN.NOT_OPEN_YET")));
      }
    });
  }
  return logic;
}

void HelpPanel::fillList() {
  const auto list = panel.control<ui::ListView>("questions");
  const auto add = [&](const char* style, const std::string& text) {
    // A row is one string of kind, style, text and width, parted by bars, with 560 at its end.
    list->addItem({"<text|" + std::string(style) + "|" + text + "|" + std::to_string(lineWidth) + ">"});
  };
  for (int number = 1; number <= questions; ++number) {
    // Titles and contents are paired by their number from 1 to 20, so another question needs both
    // texts and a higher count.
    add("normalButton", T(LSTR("HERO.FAQ.INFO.TITLE." + std::to_string(number))));
    add("dark_white", T(LSTR("HERO.FAQ.INFO.CONTENT." + std::to_string(number))) + "\n");
  }
}

}  // namespace

void create() {
  const auto scene = engine::director().topScene();
  // A closed panel stays in the slot but no longer runs, so isShown() is false and the next one
  // may replace it.
  if (!scene || (current() && current()->isShown())) return;
  current() = std::make_unique<HelpPanel>(scene);
}

}  // namespace qv::helpsupport
