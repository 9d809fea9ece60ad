/*
 * Declares a caption whose three setters each write their own fields and store no numbers, so they
 * can be called in any order.
 */
#pragma once

#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

class RectRevealClip;
class SpriteByKeyImage;

/// Shows a reward and the player's progress towards it.
class AmountCaption : public Behaviour {
 public:
  Ref<Text> ProgressCaptionText, AmountCaptionText;
  // The amount is inserted into the text of AmountFormatKey; the text of SuffixKey is appended to
  // the result.
  LocalizedKey AmountFormatKey, SuffixKey;
  // Its end is set to a share from 0 to 1.
  Ref<RectRevealClip> ProgressClip;
  Ref<Text> Label;
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, ProgressCaptionText, AmountCaptionText, AmountFormatKey, SuffixKey, ProgressClip, Label, Icon)

  void SetAmount(std::int64_t value, bool complete);
  void SetTextAndIcon(std::string_view text, std::string_view key);
  void SetProgress(std::int64_t done, std::int64_t total);
};

}  // namespace game
