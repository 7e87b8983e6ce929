/*
 * Opens and closes boards that stay in place, by scaling their container up or down instead of
 * destroying them.
 */
#include "screens/items/equipinfo.h"

#include "ui/report.h"

namespace qv::ui {

namespace {

constexpr double zoomTime = 0.2;

}  // namespace

template <typename Board>
void LastingBoard<Board>::show() {
  report("sellprop", "openWindow");
  this->setVisible(true);
  this->setTouchEnabled(true);
  // A hide that is still running would end in its call and switch the reopened board off again.
  this->container->stopAllActions();
  this->container->setScale(0);
  this->container->run(engine::easeBackOut(engine::scaleTo(zoomTime, 1)));
}

template <typename Board>
void LastingBoard<Board>::hide() {
  report("buyprop", "closeWindow");
  this->container->stopAllActions();
  this->container->run(
      engine::sequence({engine::easeBackIn(engine::scaleTo(zoomTime, 0)), engine::call([this] {
                          this->setTouchEnabled(false);
                          this->setVisible(false);
                        })}));
  // Runs as the shrinking starts; isShow stays true until it ends.
  if (hideHandler) hideHandler();
}

template class LastingBoard<PurchaseBoard>;
template class LastingBoard<SaleBoard>;

}  // namespace qv::ui
