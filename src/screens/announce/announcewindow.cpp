/*
 * Gives the announcement windows their common frame: sounds on opening and closing, a close button
 * and, for notices, a board with lines, arrows and bands. open() hands openedHandler to show(),
 * and close() hands closeHandler to destroy(). A notice puts its parts into `content`, which
 * belongs to the board, and calls setBoard, which creates the title and its light hidden. The
 * openedHandler of the notice then brings both into sight.
 */
#include "screens/announce/announcewindow.h"

#include "view/look.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

constexpr double turnTime = 5;

}  // namespace

// Each rotation is relative, so a turn of 370 degrees goes on where the last one ended. A null
// light is left out.
void turnForever(const NodePtr& light, double degrees) {
  if (light) light->run(engine::repeatForever(engine::rotateBy(turnTime, degrees)));
}

void enterTitle(const NodePtr& title, const NodePtr& light, double scale) {
  if (!title) return;
  const double x = title->scaleX(), y = title->scaleY();
  title->setVisible(true);
  title->setScale(scale * x, scale * y);
  title->run(engine::sequence(
      {engine::easeBackOut(engine::scaleTo(0.2, x, y)), engine::call([light = std::weak_ptr(light)] {
         auto node = light.lock();
         if (!node) return;
         node->setVisible(true);
         turnForever(node);
       })}));
}

AnnounceWindow::AnnounceWindow(const AnnounceOptions& options)
    : PopWindow("announce", {.shade = options.notshade ? noShade : WindowOptions().shade}) {}

void AnnounceWindow::open() {
  playOpenSound();
  show(openedHandler);
}

void AnnounceWindow::close() {
  playCloseSound();
  destroy(closeHandler);
}

void AnnounceWindow::playOpenSound() {
  playEffect(sound("announce", "createAnnounce"));
}

void AnnounceWindow::playCloseSound() {
  playEffect(sound("announce", "destroyAnnounce"));
}

// The pressed picture is a hidden child in the middle of the button. Both are entered in `ui`
// before leaveBy, which refers to the button by its name. The tap goes through the virtual
// dismiss(), so a derived window can put its own step before the closing.
void AnnounceWindow::addCloseButton(const NodePtr& parent, Point position, const std::string& picture,
                                    const std::string& pressed) {
  auto button = createSprite(art + picture);
  auto press = createSprite(art + pressed);
  press->setPosition(getCenterPos(button));
  press->setVisible(false);
  button->addChild(press);
  button->setPosition(position);
  parent->addChild(button, 20);
  ui.set("close", button);
  ui.set("close_press", press);
  leaveBy("close", [this] { dismiss(); });
}

// Notices

NoticeWindow::NoticeWindow(const AnnounceOptions& options)
    : AnnounceWindow(options),
      board(createScale9Sprite(art + "main_vit_tips.png", Rect{10, 10, 58, 26})),
      content(make<Node>()) {
  board->setPosition(400, 240);
  container->addChild(board);
  board->addChild(content, 5);
  // Title and light do not exist yet. The lambda reads the members when it runs, so a derived
  // constructor can still create them with setBoard.
  openedHandler = [this] { enterTitle(title, light, 1.5); };
}

void NoticeWindow::setBoard(Size size, const std::string& titlePicture) {
  board->setContentSize(size);
  light = createSprite(art + "lettherebelight.png");
  title = createSprite(art + titlePicture);
  for (const auto& sprite : {light, title}) {
    sprite->setPosition(size.width / 2, size.height);
    sprite->setVisible(false);
    // The light shines from behind the board and leaves its lines readable.
    board->addChild(sprite, sprite == light ? -1 : 10);
  }
}

std::shared_ptr<Label> NoticeWindow::addText(const std::string& text, double size, Color3 color,
                                             Point leftMiddle) {
  auto label = linePart(text, size, color);
  label->setAnchor(0, 0.5);
  label->setPosition(leftMiddle);
  content->addChild(label, 1);
  return label;
}

std::shared_ptr<Sprite> NoticeWindow::addArrow(Point center) {
  auto arrow = arrowPart();
  arrow->setPosition(center);
  content->addChild(arrow, 1);
  return arrow;
}

std::shared_ptr<Label> NoticeWindow::linePart(const std::string& text, double size, Color3 color) {
  auto label = createLabelTTF(text, size);
  setLabelColor(label, color);
  return label;
}

std::shared_ptr<Sprite> NoticeWindow::arrowPart() {
  return createSprite(art + "player_levelup_arrow.png");
}

// The parts get what is left between leftMiddle.x and a margin of 15 at the right edge: on a board
// of 450, a line from 115 has 320.
void NoticeWindow::addLine(const std::vector<Placed>& parts, Point leftMiddle, double boardWidth) {
  constexpr double margin = 15;
  auto line = horizontalArrange(parts, {.max_width = boardWidth - margin - leftMiddle.x});
  line->setAnchor(0, 0.5);
  line->setPosition(leftMiddle);
  content->addChild(line, 1);
}

void NoticeWindow::addBand(const std::string& color, Point center, Size size) {
  auto band = createSprite(art + "announce_text_bg_" + color + ".png");
  fixNodeSize(band, size);
  band->setPosition(center);
  content->addChild(band);
}

}  // namespace qv::ui
