/*
 * Looks the key up in Awake only, so changing Key later leaves the label as it is.
 */
#include "ui/text/caption.h"

#include "platform/ui/text.h"

namespace game {

void Caption::Awake() { GetComponent<Text>()->SetContent(Key.Text()); }

}  // namespace game
