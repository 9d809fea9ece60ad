/*
 * Shows a notice and the progress of the download while a map loads. Progress events go through
 * `DownloadPanel::OnProgress` to the bar, the size and the hint that little is left. `ShowNotice`
 * sets the texts at once, and `Update` then asks in each frame for the battle type and the picture
 * until both are there. `LateUpdate` gives the text of the notice the height that the other lines
 * leave.
 */
#include "account/notices/notice_panel.h"

#include <algorithm>

#include "battle/world/battle_progress.h"
#include "model/battle/battle_presence.h"
#include "platform/machine/preferences.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/scroll_rect.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/lists/growing_scroll.h"
#include "ui/looks/ui_surface.h"

namespace game {

void DownloadSizeText::Show(const DownloadProgress& state) const {
  // The limit itself still counts as small: a total of 5 MiB stays hidden. With 3 of 12 MiB
  // loaded, the text contains "3 / 12", and at 12 it changes to the text for a finished download.
  UiExt::SetActive(*Text, state.TotalMiB() > SmallMiB);
  if (state.TotalMiB() <= SmallMiB) return;
  Text->SetContent(
      state.LoadedMiB() < state.TotalMiB()
          ? FormatText("{0} {1} / {2} {3}", PrefixKey.Text(), state.LoadedMiB(), state.TotalMiB(), UnitKey.Text())
          : DoneKey.Text());
}

void DownloadPanel::AddParts(GameObject& object) {
  Ui::OwnEntity(object);
  // Has to be on this object, because `Start` looks for it here to subscribe `OnProgress`.
  object.AddComponent<DownloadProgressSource>();
  FillBar = TimedFillBar::Build(object);
  SizeText = object.AddComponent<DownloadSizeText>();
  SizeText->Text = Ui::Label(object, "Size");
  NearlyDoneObject = Ui::Label(object, "NearlyDone", "loading.nearlyDone")->GetGameObject();
  NearlyDoneObject->SetActive(false);
}

void DownloadPanel::OnProgress(const DownloadProgress& state) const {
  FillBar->Tick(state);
  // With a limit of 5 MiB, a download of 12 MiB shows the hint from 7 MiB on, and one of 4 MiB
  // from the beginning.
  if (NearlyDoneObject) NearlyDoneObject->SetActive(state.TotalBytes - state.DownloadedBytes <= NearlyDoneBytes);
  SizeText->Show(state);
}

Ref<NoticePanel> NoticePanel::Build(GameObject& parent) {
  const Ref<GameObject> column = Ui::Column(parent, "Loading", [](GameObject& object) {
    const auto column = object.GetComponent<VerticalLayoutGroup>();
    column->SetSpacing(Gap::Groups);
    column->SetChildForceExpandHeight(false);
    column->SetChildAlignment(TextAnchor::MiddleCenter);
    const Ref<NoticePanel> panel = object.AddComponent<NoticePanel>();
    panel->TitleText = Ui::Heading(object, "Title");
    panel->StatusText = Ui::Label(object, "Status");
    panel->StatusText->SetColor(UiSurface::QuietText);
    panel->Picture = Ui::Picture(object, "Picture");
    panel->Picture->SetPreserveAspect(true);
    UiExt::SetActive(*panel->Picture, false);  // hidden until the picture is loaded
    panel->Picture->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredHeight(200);
    const Ref<GameObject> body = Ui::Child(object, "Body");
    panel->BodyText = Ui::Label(GrowingScroll::BuildColumn(*body, 0), "Text");
    panel->Body = body->GetComponent<GrowingScroll>();
    body->GetComponent<Image>()->SetColor(Color::Clear);
    // Creates `FillBar` and the labels of the download, so it has to precede the next line and the
    // loop that centres the texts. That loop includes inactive objects, because the hint is still
    // hidden.
    panel->AddParts(object);
    panel->FillBar->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredHeight(12);
    panel->NearlyDoneBytes = DownloadSizeText::SmallMiB * DownloadProgress::MiB;
    for (const Ref<Text>& text : object.GetComponentsInChildren<Text>(true))
      text->SetAlignment(TextAnchor::MiddleCenter);
  });
  return column->GetComponent<NoticePanel>();
}

// Advances a page number that is stored under the title, so notices with the same title share it.
// With three lines, a stored 1 gives page 2, and a stored 2 gives 3, which is out of range and
// starts again at 0. A notice without lines leaves the number as it is.
std::string NoticePanel::NextPageText(const EntityCardModel& card) {
  const std::vector<std::string> lines = card.Lines();
  if (lines.empty()) return "";
  const std::string key = std::string(PagePrefix) + card.Title();
  int page = WrapAdd(PlayerPrefs::GetInt(key, -1), 1);
  if (page < 0 || page >= std::ssize(lines)) page = 0;
  PlayerPrefs::SetInt(key, page);
  PlayerPrefs::Save();
  return lines[page];
}

void NoticePanel::ShowNotice(IEntity& entity, std::shared_ptr<EntityCardModel> card) {
  TitleText->SetContent(ToUpper(card->Title(), Culture::Current()));
  BodyText->SetContent(NextPageText(*card));
  Body->GetComponent<ScrollRect>()->Content->SetAnchoredPosition({});  // scrolls to the beginning of the text
  // Removes the battle type of the previous notice, which would otherwise stay until the new
  // entity has its own.
  StatusText->SetContent("");
  Entity = entity.Share();
  Card = std::move(card);
  NeedsRefresh = true;
  Update();
}

void NoticePanel::Update() {
  // Also protects the time before the first `ShowNotice`, when `Entity` and `Card` are still null.
  if (!NeedsRefresh) return;
  // Both calls run in each attempt, so a missing status does not delay the picture. While either
  // is missing, the next frame tries again.
  const bool hasStatus = UpdateStatus(), hasPicture = ShowPicture();
  NeedsRefresh = !hasStatus || !hasPicture;
}

/// Limits the height of the text, so that the other lines fit.
void NoticePanel::LateUpdate() {
  float room = WidgetTree::RectOf(GetGameObject())->Rect().Height;
  for (const Ref<Transform>& line : GetTransform()->Children()) {
    if (line->GetGameObject()->ActiveSelf() && line != Body->GetTransform())
      room -= LayoutUtility::GetPreferredHeight(WidgetTree::RectOf(line)) + Gap::Groups;
  }
  // Each visible line costs its height and one gap: in a panel 600 high, lines of 40 and 20 leave
  // 540 minus two gaps. If the lines need more than the panel has, the text gets 0 and not a
  // negative height.
  Body->MostLength = std::max(room, 0.0f);
}

bool NoticePanel::UpdateStatus() const {
  // The battle data can arrive after the notice; false makes `Update` ask again. A custom battle
  // is named as such even if it has teams.
  const auto* info = Entity->TryGetComponentOf<BattleInfoComponent>();
  if (!info) return false;
  const LocalizedKey& kind = info->IsCustom                               ? StatusKey3
                             : Entity->HasComponentOf<TeamBattleMarker>() ? StatusKey1
                                                                          : StatusKey2;
  StatusText->SetContent(
      FormatText("{0} · {1}", kind.Text(), Localization::Get(FormatText("loading.goal{0}", info->Mode))));
  return true;
}

bool NoticePanel::ShowPicture() const {
  const Ref<Sprite> sprite = Card->Picture();
  // Also hides the picture of the previous notice while the new one is not loaded.
  UiExt::SetActive(*Picture, sprite != nullptr);
  if (sprite) Picture->SetSprite(sprite);
  return sprite != nullptr;
}

}  // namespace game
