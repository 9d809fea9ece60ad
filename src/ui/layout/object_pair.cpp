#include "ui/layout/object_pair.h"

namespace game {

void ObjectPair::Set(bool showSecond) {
  Second->SetActive(showSecond);
  First->SetActive(!showSecond);
}

void PairHider::HideBoth() {
  First->SetActive(false);
  Second->SetActive(false);
}

}  // namespace game
