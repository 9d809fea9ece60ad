#pragma once

#include "framework/component.h"
#include "platform/animation/animator.h"
#include "platform/ui/text.h"
#include "services/config/localized_text_source.h"
#include "ui/text/localization.h"

namespace game {

/// Shows one of two texts and fades in.
class FadeInNotice : public LocalizedTextSource {
 public:
  Ref<platform::Text> Label;
  std::string FirstText, SecondText;
  FIELDS(LocalizedTextSource, Label, FirstText, SecondText)

  void ShowFirstText();
  void ShowSecondText();
  void Show(std::string_view text);
};

/// Plays the clips of an icon; one that was asked for while the icon was off plays when it is back.
class StatusIconAnimator : public Behaviour {
 public:
  using Callback = std::function<void()>;
  // Triggers: two that stay, and two that end with a call.
  static constexpr std::string_view TakenTrigger = "Taken", DroppedTrigger = "Dropped", DeliveredTrigger = "Delivered",
                                    ReturnedTrigger = "Returned";
  FIELDS(Behaviour)

  void Fire(std::string_view trigger);
  void ClearTrigger() { remembered.clear(); }
  void PlayA() { Fire(TakenTrigger); }
  void PlayB() { Fire(DroppedTrigger); }
  void PlayCThen(Callback done) { PlayThen(std::move(done), DeliveredTrigger); }
  void PlayDThen(Callback done) { PlayThen(std::move(done), ReturnedTrigger); }
  void OnAnimationDone();  // called by the clips
  void OnEnable() override;

 private:
  void PlayThen(Callback done, std::string_view trigger);
  std::vector<Callback> whenDone;
  std::string remembered;
};

/// Shows one of two localised texts.
class TwoKeyLabel : public Behaviour {
 public:
  Ref<Text> Label;
  LocalizedKey FirstKey, SecondKey;
  FIELDS(Behaviour, Label, FirstKey, SecondKey)

  void ShowFirst() { Label->SetContent(FirstKey.Text()); }
  void ShowSecond() { Label->SetContent(SecondKey.Text()); }
};

}  // namespace game
