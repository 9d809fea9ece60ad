#pragma once

#include "account/notices/entity_card.h"
#include "platform/ui/image.h"
#include "ui/gauges/download_bar.h"
#include "ui/text/localization.h"

namespace game {

class GrowingScroll;

/// Shows how much of a large download is complete. Hidden for small downloads.
class DownloadSizeText : public Behaviour {
 public:
  static constexpr int SmallMiB = 5;
  LocalizedKey PrefixKey{"loading.prefix"}, UnitKey{"loading.unit"}, DoneKey{"loading.done"};
  Ref<platform::Text> Text;
  FIELDS(Behaviour, PrefixKey, UnitKey, DoneKey, Text)

  void Show(const DownloadProgress& state) const;
};

/// Shows a download as a bar and a size. The `DownloadProgressSource` on the same object updates the panel.
class DownloadPanel : public Behaviour {
 public:
  Ref<TimedFillBar> FillBar;
  Ref<DownloadSizeText> SizeText;
  Ref<GameObject> NearlyDoneObject;  // optional
  float NearlyDoneBytes = 0;         // `NearlyDoneObject` is visible while at most this many bytes are left
  FIELDS(Behaviour, FillBar, SizeText, NearlyDoneObject, NearlyDoneBytes)

  void AddParts(GameObject& object);
  void OnProgress(const DownloadProgress& state) const;
  float Progress() const { return FillBar->Bar->Value(); }
  void Start() override {
    GetComponent<DownloadProgressSource>()->Progressed.AddListener(this, &DownloadPanel::OnProgress);
  }
};

/// Shows a notice while a map loads. Each time, the player sees the next page of the notice.
class NoticePanel : public DownloadPanel {
 public:
  static constexpr std::string_view PagePrefix = "NoticePage.";
  Ref<Image> Picture;
  Ref<Text> TitleText, StatusText, BodyText;
  Ref<GrowingScroll> Body;  // a text that is too long for the panel scrolls
  LocalizedKey StatusKey1{"loading.teams"}, StatusKey2{"loading.everyone"}, StatusKey3{"loading.custom"};
  FIELDS(DownloadPanel, Picture, TitleText, StatusText, BodyText, Body, StatusKey1, StatusKey2, StatusKey3)
  std::shared_ptr<IEntity> Entity;  // the battle, whose type is shown as the status
  std::shared_ptr<EntityCardModel> Card;
  bool NeedsRefresh = false;

  static Ref<NoticePanel> Build(GameObject& parent);
  void ShowNotice(IEntity& entity, std::shared_ptr<EntityCardModel> card);
  static std::string NextPageText(const EntityCardModel& card);
  void Update() override;
  void LateUpdate() override;

 private:
  bool UpdateStatus() const;
  bool ShowPicture() const;
};

}  // namespace game
