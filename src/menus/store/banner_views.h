#pragma once

#include "framework/component.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"
#include "ui/animation/banner_image.h"

namespace game {

/// On a banner: how often its section has shown the banner.
struct ViewCounter : PlainComponent {
  std::int32_t Count = 0;
};

/// Keeps the address that a banner links to.
struct BannerLink : Behaviour {
  std::string Url;
  FIELDS(Behaviour, Url)
};

/// Shows a banner. The view is a component of the banner's entity.
class BannerView : public Behaviour, public IComponent {
 public:
  Ref<Text> TitleLabel, DateLabel, TextLabel;
  Ref<BannerImage> Picture;
  Ref<RawImage> RawPicture;
  Ref<GameObject> TextBlock;
  Ref<VerticalLayoutGroup> Words;  // column with the texts, at the lower edge
  FIELDS(Behaviour, TitleLabel, DateLabel, TextLabel, Picture, RawPicture, TextBlock, Words)
  std::string LinkUrl;

  static Ref<BannerView> Prefab();
  void ShowRawTexture(const Ref<Texture>& texture) const;
  void SetLink(std::string_view url);
  bool IsTextShown() const { return TextBlock->ActiveSelf(); }
  void SetTextShown(bool shown) const { TextBlock->SetActive(shown); }
};

/// On a banner. While IsHeld is set, the banner stays in front until the player presses the right mouse button.
struct BannerHold : Behaviour {
  bool IsHeld = false;
  FIELDS(Behaviour, IsHeld)
};

/// Shows one child at a time. The next child slides in, and the previous child moves to the end.
class BannerCarousel : public Behaviour {
 public:
  static constexpr std::string_view PulseTrigger = "Pulse";
  float Period = 10, SlideDuration = 0.5f;  // seconds
  Ref<Behaviour> SlideBehaviour;            // enabled during a slide
  FIELDS(Behaviour, Period, SlideDuration, SlideBehaviour)
  bool ForceAdvance = false, Sliding = false;

  void TryStartSlide();
  void ResetTimer() { startTime = Time::Now(); }
  static bool RightButtonPressed();
  void Update() override;

 private:
  float Progress();
  void Place(const Ref<RectTransform>& child, int index, float x) const;
  static void PulseChild(const Transform& child);

  float startTime = 0;
};

/// Shows three sections of banners. The object also needs an EntityBehaviour.
class BannerBoard : public Behaviour, public IComponent {
 public:
  Ref<BannerView> BannerPrefab;
  std::vector<Ref<Transform>> Sections;
  Ref<GameObject> GroupA, GroupB;   // GroupA contains the first two sections, GroupB the third
  Ref<VerticalLayoutGroup> Urgent;  // optional; cards in the same column that have priority over banners
  FIELDS(Behaviour, BannerPrefab, Sections, GroupA, GroupB, Urgent)

  static Ref<BannerBoard> Build(GameObject& parent);
  Ref<Transform> ContainerFor(int section) const;  // null for an unknown section
  void UpdateSections() const;
  void Update() override { UpdateSections(); }

 private:
  bool HasRoom() const;  // whether the other cards leave enough room for the banners

  mutable float height = 0;  // height of the board when it was last visible
};

}  // namespace game
