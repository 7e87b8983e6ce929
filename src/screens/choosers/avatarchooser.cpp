/*
 * Shows the unlocked avatars in titled groups and asks the server to set the one that is tapped.
 * The constructor flattens the groups into places, and loadByAndBy has createAvatar build a frame
 * for each; titles and the tip are added along the way. Taps find a frame by its index and use the
 * same index for the place, so both vectors must keep the same order. sendChoice counts open
 * requests and closes the window after the last.
 */
#include "screens/choosers/avatarchooser.h"

#include "core/localstring.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "ui/toast.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double top = 420;
constexpr double avatarRowStep = 90;
constexpr Color3 titleColor{231, 206, 19};

}  // namespace

AvatarChooser::AvatarChooser() : SelectWindow(""), groups(avatarGroups(player)) {
  // Groups of 3 and 2 avatars give places 0 to 4, and place 3 is index 0 of the second group. The
  // pointers stay valid because groups is const. An empty group gets no place and therefore no
  // title.
  for (const AvatarGroup& group : groups) {
    for (int index = 0; index < static_cast<int>(group.entries.size()); ++index) {
      places.push_back({&group, index});
    }
  }
  // Items are known to the list by their place, counted from 1.
  draglist->hooks.doPressIn = [this](Point point) {
    const int item = avatarAt(point);
    if (item) frames[item - 1]->setScale(pressedScale);
    return item;
  };
  const auto release = [this](Point, int item) { frames[item - 1]->setScale(1); };
  draglist->hooks.cancelPressIn = release;
  draglist->hooks.cancelClickIn = release;
  draglist->hooks.doClickIn = [this](Point point, int item) {
    const Place& place = places[item - 1];
    // The finger must still be on the frame that it pressed, or nothing is sent.
    if (containsPoint(frames[item - 1], point)) sendChoice(place.group->entries[place.index].key);
  };
  // The last group's endHeight is the running sum of all groups, hence the height of the whole
  // list.
  draglist->initListHeight(groups.empty() ? 0 : groups.back().endHeight);
  loadByAndBy(static_cast<int>(places.size()), 6, [this](int place) { createAvatar(places[place]); });
}

void AvatarChooser::createAvatar(const Place& place) {
  const AvatarGroup& group = *place.group;
  if (place.index == 0) addTitle(group);
  // The tip comes with the last head of the free group, so it is added once; a group with a single
  // head gets none.
  if (group.name == "free" && place.index > 0 && place.index + 1 == static_cast<int>(group.entries.size())) {
    addUnlockPrompt(group);
  }
  auto frame = createSprite("UI/alpha/HVGA/hero_icon_frame_1.png");
  auto head = createSprite(group.entries[place.index].res);
  const Size size = frame->contentSize();
  fixNodeSize(head, {size.width - 10, size.height - 10});
  head->setPosition(getCenterPos(frame));
  frame->addChild(head, -1);
  // In rows of five, index 7 is column 2 of row 1: x is 400 and y is 250 less preHeight.
  draglist->addItem(frame, Point{200 + 100.0 * (place.index % columns),
                                 top - group.preHeight - 80 - avatarRowStep * (place.index / columns)});
  frames.push_back(frame);
}

void AvatarChooser::addTitle(const AvatarGroup& group) {
  auto title = make<Node>();
  title->setContentSize({300, 20});
  title->setAnchor(0.5, 0.5);
  auto background = createScale9Sprite("UI/alpha/HVGA/detail_title_bg.png", Rect{100, 0, 304, 12});
  background->setContentSize({300, 12});
  auto label = createLabelTTF(LSTR(group.titleKey), 18);
  setLabelColor(label, titleColor);
  shrinkNodeToWidth(label, 164);  // between its two stars
  for (const NodePtr& part : std::initializer_list<NodePtr>{background, label}) {
    part->setPosition(150, 10);
    title->addChild(part);
  }
  // Under the first group stands the tip, and the second moves closer to it.
  draglist->addItem(title, Point{400, top - group.preHeight + (group.name == "hero" ? 10 : -20)});
}

// With two rows of free heads, height is 180 and the tip stands at y 140. The hero group then
// begins at 260, with its title at 170 and its first row at 80.
void AvatarChooser::addUnlockPrompt(const AvatarGroup& group) {
  auto prompt = createLabelTTF(LSTR("HEROSELECT.TIPS__HERO_ADVANCED_TO_PURPLE_CAN_BE_SET_TO_AVATAR"), 18);
  setLabelColor(prompt, titleColor);
  draglist->addItem(prompt, Point{400, top - group.preHeight - group.height - 100});
}

int AvatarChooser::avatarAt(Point point) const {
  for (size_t place = 0; place < frames.size(); ++place) {
    if (containsPoint(frames[place], point)) return static_cast<int>(place) + 1;
  }
  return 0;
}

void AvatarChooser::sendChoice(int avatar) {
  auto message = upmsg("set_avatar");
  message["_avatar"] = avatar;
  // After two quick taps asked is 2. The first answer brings it to 1 and the window stays; the
  // second brings it to 0 and closes it if taken is true. The handler has to set taken before
  // ended reads it.
  ++asked;
  send(std::move(message), "set_avatar",
       {.owner = lifetime,
        .data = SetAvatar{avatar},
        .handler =
            [this](const Reply& reply) {
              taken = reply.success;
              if (!taken) showToast(LSTR("HEROSELECT.SET_AVATAR_FAILED"));
            },
        // Of several quick taps the last one counts, so the window waits for it.
        .ended =
            [this](bool) {
              if (--asked == 0 && taken) close();
            }});
}

}  // namespace qv::ui
