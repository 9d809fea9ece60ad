#pragma once

#include "framework/component.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"

namespace game {

/// On a banner's entity: how often it has come to the front.
struct ViewCounter : PlainComponent {
  std::int32_t Count = 0;
};

/// A picture that keeps its proportions, and fades in whenever it is changed.
class BannerImage : public Behaviour {
 public:
  Ref<GameObject> ImageObject;  // with a raw image for textures, else with an image
  Ref<AspectRatioFitter> Fitter;
  float FadeDuration = 0.3f;
  FIELDS(Behaviour, ImageObject, Fitter, FadeDuration)

  template <class Shown>
  static Ref<BannerImage> Build(GameObject& object) {
    const Ref<BannerImage> image = Frame(object);
    image->ImageObject->AddComponent<Shown>();
    return image;
  }
  void ShowTexture(const Ref<Texture>& texture);
  void ShowSprite(const Ref<Sprite>& sprite);
  void ShowSpriteKey(std::string_view key, float aspect);
  void SetAspect(float aspect) const { Fitter->SetAspectRatio(aspect); }
  void SetAspectFromTexture(const Texture& texture) const;
  void SetFitInside(bool inside) const {
    Fitter->SetAspectMode(inside ? AspectMode::FitInParent : AspectMode::EnvelopeParent);
  }
  Color CurrentColor() const { return graphic ? graphic->Color() : Color::Black; }
  bool SetColor(const Color& color) const;  // false before the first picture
  bool HasPicture() const { return graphic != nullptr; }

  void Update() override;

 private:
  static Ref<BannerImage> Frame(GameObject& object);
  void BeginFade(const Ref<Graphic>& shown);

  Ref<Graphic> graphic;
  std::optional<float> fadeStart, targetAlpha;
};

/// Keeps the address that a banner stands for.
struct BannerLink : Behaviour {
  std::string Url;
  FIELDS(Behaviour, Url)
};

/// One banner, and a component of its entity.
class BannerView : public Behaviour, public IComponent {
 public:
  Ref<Text> TitleLabel, DateLabel, TextLabel;
  Ref<BannerImage> Picture;
  Ref<RawImage> RawPicture;
  Ref<GameObject> TextBlock;
  Ref<VerticalLayoutGroup> Words;  // at the lower edge
  FIELDS(Behaviour, TitleLabel, DateLabel, TextLabel, Picture, RawPicture, TextBlock, Words)
  std::string LinkUrl;

  static Ref<BannerView> Prefab();
  void ShowRawTexture(const Ref<Texture>& texture) const;
  void SetLink(std::string_view url);
  bool IsTextShown() const { return TextBlock->ActiveSelf(); }
  void SetTextShown(bool shown) const { TextBlock->SetActive(shown); }
};

/// On a banner: it stays in front until the right mouse button is pressed.
struct BannerHold : Behaviour {
  bool IsHeld = false;
  FIELDS(Behaviour, IsHeld)
};

/// Its children take turns: the second slides in, and the first goes to the end.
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

/// Three sections of banners. It stands beside its `EntityBehaviour`.
class BannerBoard : public Behaviour, public IComponent {
 public:
  Ref<BannerView> BannerPrefab;
  std::vector<Ref<Transform>> Sections;
  Ref<GameObject> GroupA, GroupB;   // of the first two sections, and of the third
  Ref<VerticalLayoutGroup> Urgent;  // what grows from below in the same column, if anything does
  FIELDS(Behaviour, BannerPrefab, Sections, GroupA, GroupB, Urgent)

  static Ref<BannerBoard> Build(GameObject& parent);
  Ref<Transform> ContainerFor(int section) const;  // none for an unknown one
  void UpdateSections() const;
  void Update() override { UpdateSections(); }

 private:
  bool HasRoom() const;  // that nobody else needs

  mutable float height = 0;  // when it was shown last
};

}  // namespace game
