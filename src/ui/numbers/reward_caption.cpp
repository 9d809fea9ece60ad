/*
 * Fills the texts, the icon and the progress clip of a reward caption.
 */
#include "ui/numbers/reward_caption.h"

#include "content/pictures/sprite_by_key_image.h"
#include "platform/ui/text.h"
#include "ui/layout/reveal_clip.h"

namespace game {

void AmountCaption::SetAmount(std::int64_t value, bool complete) {
  AmountCaptionText->SetContent(FormatText(Culture::Current(), AmountFormatKey.Text(), value) +
                                (complete ? "" : SuffixKey.Text()));
}

void AmountCaption::SetTextAndIcon(std::string_view text, std::string_view key) {
  Label->SetContent(text);
  Icon->SetKey(key);
}

void AmountCaption::SetProgress(std::int64_t done, std::int64_t total) {
  // An empty total counts as no progress and avoids a division by zero. 3 of 4 gives 0.75; 5 of 4
  // is clamped to 1, although the text still says "5 / 4".
  ProgressClip->SetEnd(total == 0 ? 0 : Mathf::Clamp01(static_cast<float>(done) / static_cast<float>(total)));
  ProgressCaptionText->SetContent(FormatText("{0} / {1}", done, total));
}

}  // namespace game
