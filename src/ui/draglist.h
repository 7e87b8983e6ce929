#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/clip.h"
#include "engine/scheduler.h"
#include "ui/dragmotion.h"
#include "ui/scrollbar.h"
#include "view/geometry.h"
#include "view/look.h"

namespace qv::ui {

// What a list does with the items under the finger. `doPressIn` answers a number that tells the item, 0 for
// none; the others get it back.
struct DragListHooks {
  std::function<int(Point)> doPressIn;
  std::function<void(Point, int item)> cancelPressIn;  // at the end of a touch, before the click
  std::function<void(Point, int item)> doClickIn;
  std::function<void(Point, int item)> cancelClickIn;  // while the touch is a drag
  std::function<void(Point)> doClickOut;
  std::function<void()> onSwitchToDragMode;
};

struct DragListInfo {
  Rect cliprect;                            // what can be seen, in the container's space
  std::optional<Rect> rect = std::nullopt;  // the frame: shades and touches; by default the same
  std::optional<Point> position = std::nullopt;
  bool noshade = false;
  std::string upShade = "UI/alpha/HVGA/package_list_shade.png";
  std::string downShade = "UI/alpha/HVGA/package_list_shade.png";
  std::string leftShade = "UI/alpha/HVGA/list_shade_left.png";
  std::string rightShade = "UI/alpha/HVGA/list_shade_left.png";
  int priority = 0;
  bool swallow = false;
  bool message = true;   // false: the owner hands over the touches
  bool isFinal = false;  // a tap chooses or leads to a purchase: it takes no hasty click
  std::optional<ScrollBarInfo> bar = std::nullopt;
  DragListHooks hooks = {};
  Size outoffset = {};
};

// The moving container under every list, grid and scrolling text. Its owner puts nodes into `listLayer`, the
// first row just below the top of the clip rectangle and later ones further down (or to the right), and says
// how far the content reaches. It clips, drags, flicks, springs back, shades the edges beyond which there is
// more, and tells taps from drags.
class DragList : public Layer {
 public:
  // Made and added to its container in one step.
  static std::shared_ptr<DragList> create(const DragListInfo& info, const NodePtr& container,
                                          double zorder = 0);
  explicit DragList(const DragListInfo& info);
  ~DragList() override;

  // The extent of the content. The list goes back to its beginning unless it is told to stay.
  void initListHeight(double height, bool needReset = true);
  void initListWidth(double width, bool needReset = true);
  double listWidth() const { return extent.width; }
  double listHeight() const { return extent.height; }
  void reset();

  void addItem(const NodePtr& node, std::optional<Point> position = std::nullopt);
  // The hooks hear no more of an item that is pressed.
  void clearList();
  // Says what will stand here, as long as nothing does.
  void sayWhenEmpty(const std::string& text, engine::Color3 color = cream);
  Point getListPos() const { return listLayer->position(); }
  void setListPos(Point position);
  // Where the list comes to rest at its far end.
  Point endPosition() const { return {horizontal.low, vertical.high}; }

  bool dragMode() const { return dragging; }
  bool isPressing() const { return pressing; }
  // The finger that is down stopped the list in full flight, and means nothing else.
  bool stopsFlight() const { return pressing ? flightStopped : isFlying(); }
  // The area in which touches count, on the screen.
  Rect getTouchArea() const;
  Rect getTouchAreaWithOffset() const;
  // The clip rectangle for a container that is scaled.
  void refreshClipRect(double scale);

  // The finger that came first moves the list, until it has lifted.
  void doListLayerTouch(const engine::Touch& touch);
  // Lets go of the finger without a click.
  void cancelTouch();
  void registerLongPressHandler(const std::string& key, std::function<void(Point)> handler, double delay);
  void clearLongPressHandler() { longPressHandlers.clear(); }  // dormant

  const Rect cliprect;
  const std::shared_ptr<Layer> listLayer;
  DragListHooks hooks;

 protected:
  void onEnter() override;

 private:
  friend class ScrollBar;
  struct LongPress {
    std::function<void(Point)> handler;
    double delay;
    bool fired = false;
  };
  bool isFlying() const;
  bool isAstray() const;

  void createShades(const DragListInfo& info);
  void setShades(bool up, bool down, bool left, bool right);
  void refreshShade();
  void refreshHint();
  void setExtent(Size size, bool needReset);
  void refreshAxes();
  void began(const engine::Touch& touch);
  void moved(Point point);
  void ended(Point point, bool cancelled);
  void release();
  void springBack();
  void update(double dt);
  void countLongPress(double dt);
  void startUpdating();

  std::shared_ptr<engine::ClipLayer> clipLayer;
  std::shared_ptr<Sprite> up, down, left, right;
  std::unique_ptr<ScrollBar> bar;
  std::shared_ptr<Label> hint;  // of an empty list
  std::optional<Rect> frame;
  Point home;
  Size extent;
  Size outoffset;
  bool noshade, isFinal;

  DragAxis horizontal, vertical;
  SpeedSampler speedX, speedY;
  std::map<std::string, std::shared_ptr<LongPress>> longPressHandlers;
  std::optional<Point> pressPos;
  std::optional<Point> lastDrag;
  Point lastTouch;
  double pressTime = 0;
  double strayTime = 0;  // for which it has stood beyond its ends
  int pressElement = 0;
  int finger = 0;
  bool pressing = false;
  bool flightStopped = false;
  bool shrunk = false;  // the content got shorter than where the list stands
  bool dragging = false;
  bool isLongPress = false;
  engine::Scheduler::Id updater = 0;
};

}  // namespace qv::ui
