/*
 * Builds the banners and the board that holds them, and rotates the banners within a section.
 * Build creates three sections with a carousel each, and banners become children of a section. The
 * order of these children is the carousel's queue: the first child is in front, and the end of a
 * slide moves it to the back. On each frame the board fits the section heights to the texts and
 * pictures, and hides the groups when the urgent cards need the room.
 */
#include "menus/store/banner_views.h"

#include "framework/scene/entity_behaviour.h"
#include "menus/navigation/home_areas.h"
#include "platform/animation/animator.h"
#include "platform/graphics/texture.h"
#include "platform/machine/input.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/maskable_graphic.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/input/pointer_events.h"

namespace game {

Ref<BannerView> BannerView::Prefab() {
  return Ui::Prefab<BannerView>("Banner", [](BannerView& view, GameObject& root) {
    root.AddComponent<EntityBehaviour>();
    root.AddComponent<UiEventForwarder>();
    UiSurface::Control(root);
    root.AddComponent<Mask>();
    root.AddComponent<CanvasGroup>();
    Controller& clips = root.AddComponent<Animator>()->Controller;
    clips.State("Rest");
    // PulseChild sets this trigger on moving banners, so both must use the same constant.
    clips.State("Moving", 0.3f).On(BannerCarousel::PulseTrigger).Write(&CanvasGroup::Alpha, 0.6f, 1).Then("Rest");
    root.AddComponent<BannerLink>();
    root.AddComponent<BannerHold>();
    view.Picture = BannerImage::Build<RawImage>(root);
    view.RawPicture = Ui::Hidden(root, "Badge")->AddComponent<RawImage>();
    Ui::Place(*view.RawPicture->GetGameObject(), {1, 1}, {-40, -40}, {64, 64});
    Ui::Child(root, "Texts", [&](GameObject& texts) {
      // Anchors and pivot at the lower edge make the column grow upwards as its texts get longer.
      texts.GetComponent<RectTransform>()->SetAnchorMax({1, 0});
      texts.GetComponent<RectTransform>()->SetPivot({0.5f, 0});
      UiSurface::Control(texts)->RaycastTarget = false;
      view.Words = BoxLayout::Stack(texts);
      texts.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
      view.TitleLabel = Ui::Heading(texts, "Title");
      view.DateLabel = Ui::Note(texts, "Date");
      view.TextLabel = Ui::HiddenLabel(texts, "Text");
      view.TextBlock = view.TextLabel->GetGameObject();
    });
  });
}

void BannerView::ShowRawTexture(const Ref<Texture>& texture) const {
  RawPicture->GetGameObject()->SetActive(true);
  RawPicture->SetTexture(texture);
  RawPicture->SetNativeSize();
}

void BannerView::SetLink(std::string_view url) {
  LinkUrl = url;
  if (const auto link = GetComponent<BannerLink>()) link->Url = url;
}

bool BannerCarousel::RightButtonPressed() { return Input::GetMouseButtonDown(1); }

// Clears the request first, so a forced advance that cannot start is dropped, not kept for later.
// A held banner leaves the timer expired, and Update therefore tries again on each frame until the
// hold ends or the right button is pressed.
void BannerCarousel::TryStartSlide() {
  ForceAdvance = false;
  if (GetTransform()->ChildCount() < 2 || Sliding) return;
  const auto hold = GetTransform()->GetChild(0)->GetComponent<BannerHold>();
  if (hold && hold->IsHeld && !RightButtonPressed()) return;
  ResetTimer();
  Sliding = true;
  SlideBehaviour->SetEnabled(true);
}

// Returns how far the slide has come, and also ends it. startTime serves both the slide and the
// waiting period: a slide begun at 20 s gives 0.5 at 20.25 s and ends at 20.5 s.
float BannerCarousel::Progress() {
  if (!Sliding) return 0;
  const bool isAlone = GetTransform()->ChildCount() < 2;  // the other banner was removed during the slide
  if (!isAlone && Time::Now() < startTime + SlideDuration) return (Time::Now() - startTime) / SlideDuration;
  Sliding = false;
  // Reordering and returning 0 belong together: the second child stood at x = 0 at the end of the
  // slide, and as the new first child it stays there without a jump.
  if (!isAlone) GetTransform()->GetChild(0)->SetAsLastSibling();
  SlideBehaviour->SetEnabled(false);
  return 0;
}

void BannerCarousel::Update() {
  if (ForceAdvance || Time::Now() >= startTime + Period || RightButtonPressed()) TryStartSlide();
  // Comes before the check for children, because this call also ends a slide whose banners are
  // gone.
  const float progress = Progress();
  if (GetTransform()->ChildCount() == 0) return;
  const float width = GetTransform()->GetChild(0)->GetComponent<RectTransform>()->Rect().Width;
  int index = 0;
  for (const Ref<Transform>& child : GetTransform()->Children()) {
    // With a width of 400 and a progress of 0.25, the first banner is at -100 and the next one at
    // 300.
    Place(child->GetComponent<RectTransform>(), index, width * (static_cast<float>(index) - progress));
    ++index;
  }
}

// Views are counted on the change from inactive to active, so a banner that stays in front does
// not count again on later frames.
void BannerCarousel::Place(const Ref<RectTransform>& child, int index, float x) const {
  const bool isVisible = index == 0 || (index == 1 && Sliding);
  if (child->GetGameObject()->ActiveSelf() != isVisible) {
    child->GetGameObject()->SetActive(isVisible);
    const auto holder = child->GetComponent<EntityBehaviour>();
    auto* counter = holder && holder->Entity ? holder->Entity->TryGetComponentOf<ViewCounter>() : nullptr;
    if (isVisible && counter) ++counter->Count;
  }
  if (!Mathf::Approximately(child->AnchoredPosition().X, x))
    child->SetAnchoredPosition({x, child->AnchoredPosition().Y});
  if (Sliding && isVisible) PulseChild(*child);
}

void BannerCarousel::PulseChild(const Transform& child) { child.GetComponent<Animator>()->SetTrigger(PulseTrigger); }

Ref<BannerBoard> BannerBoard::Build(GameObject& parent) {
  const Ref<GameObject> column = Ui::Column(parent, "Banners", [](GameObject& object) {
    Ui::OwnEntity(object);
    const Ref<BannerBoard> board = object.AddComponent<BannerBoard>();
    board->BannerPrefab = BannerView::Prefab();
    HomeScreen::MakeSlot(object);
    const auto stack = [](GameObject& group) { BoxLayout::Stack(group, 0); };
    board->GroupA = Ui::Column(object, "News", stack);
    board->GroupB = Ui::Column(object, "Events", stack);
    // GroupA stands here twice because it takes sections 0 and 1. UpdateSections relies on this
    // order when it decides which group to show.
    for (const Ref<GameObject>& group : {board->GroupA, board->GroupA, board->GroupB}) {
      const Ref<GameObject> section = Ui::Child(*group, FormatText("Section{0}", board->Sections.size()));
      const Ref<CanvasGroup> lock = section->AddComponent<CanvasGroup>();  // ignores clicks on a moving banner
      lock->BlocksRaycasts = false;
      // Disabled at rest, so the banners take clicks until TryStartSlide enables the group.
      // Progress disables it again.
      lock->SetEnabled(false);
      section->AddComponent<Mask>();
      section->AddComponent<BannerCarousel>()->SlideBehaviour = lock;
      board->Sections.push_back(section->GetTransform());
    }
  });
  return column->GetComponent<BannerBoard>();
}

Ref<Transform> BannerBoard::ContainerFor(int section) const {
  return section >= 0 && section < std::ssize(Sections) ? Sections[section] : nullptr;
}

void BannerBoard::UpdateSections() const {
  for (const Ref<Transform>& section : Sections) {
    section->GetGameObject()->SetActive(section->ChildCount() > 0);
    float words = 0, picture = 0;
    // Inactive banners are measured too, so the section keeps its height when another banner comes
    // to the front. Texts of 60 and 80 with one picture among them give 80 + 96 = 176.
    for (const auto& banner : section->GetComponentsInChildren<BannerView>(true)) {
      words = std::max(words, banner->Words->PreferredHeight());
      if (banner->Picture->HasPicture()) picture = 96;
    }
    if (words == 0) continue;
    BoxLayout::KeepHeight(*section->GetGameObject(), words + picture);
    section->GetComponent<LayoutElement>()->SetMinHeight(words);  // the picture can shrink, but not the texts
  }
  // Asked once, before either group changes, because HasRoom reads whether the groups are shown.
  const bool hasRoom = HasRoom();
  GroupA->SetActive(hasRoom && Sections[0]->ChildCount() + Sections[1]->ChildCount() > 0);
  GroupB->SetActive(hasRoom && Sections[2]->ChildCount() > 0);
}

// Compares the same total whether the banners are shown or hidden, which keeps them from
// flickering. Suppose the column prefers 700, 200 of it for the board, and the urgent cards add
// 100: the total is 600 + 200 = 800. With the board hidden the column prefers 500, and the
// remembered 200 again leads to 800.
bool BannerBoard::HasRoom() const {
  if (!Urgent) return true;
  const Ref<VerticalLayoutGroup> column = GetTransform()->Parent()->GetComponent<VerticalLayoutGroup>();
  float others = column->PreferredHeight() + Urgent->PreferredHeight() + Gap::Small;
  if (GroupA->ActiveSelf() || GroupB->ActiveSelf()) {
    height = GetComponent<VerticalLayoutGroup>()->PreferredHeight() + Gap::Small;
    others -= height;
  }
  return others + height <= column->GetComponent<RectTransform>()->Rect().Height;
}

}  // namespace game
