/*
 * Builds and drives the side panel that tells the player what to do in the current stage. A
 * `Show...` call of `StageModePanel` sets the header, the stage marks and the attention colour,
 * then `ShowSubPanel` fades the old sub-panel out and the new one in. The mode changes at once,
 * but `CurrentSubPanel` follows after the fade, and `Switching` is true in between. Inside the
 * details sub-panel, `EntryStatusPanel` swaps its own small panels in the same way, one for each
 * kind of reward. Call `Reset` before the panel is shown again after closing.
 */
#include "menus/stages/stage_mode_panel.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/containers/container_contents.h"
#include "menus/items/item_model_provider.h"
#include "menus/stages/timed_progress_view.h"
#include "menus/upgrades/level_captions.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "ui/animation/callback_relay.h"
#include "ui/animation/clips.h"
#include "ui/animation/rect_fill_tween.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/looks/ui_surface.h"

namespace game {

namespace {

constexpr float HeaderHeight = 40;

// Sets the alpha to 0 before activating, so the object does not flash at full strength for a
// frame. A hide trigger that is still waiting is cleared, or it could hide the object again. The
// object needs a `CanvasGroup` and an `Animator`.
void FadeIn(const Ref<GameObject>& object) {
  object->GetComponent<CanvasGroup>()->Alpha = 0;
  object->SetActive(true);
  object->GetComponent<Animator>()->ResetTrigger(HideTrigger);
  object->GetComponent<Animator>()->SetTrigger(ShowTrigger);
}

// Deactivates the object in the callback, because an inactive object could not play its hide
// animation.
void FadeOut(const Ref<GameObject>& object) {
  CallbackRelay::HideThen(object, [object] { object->SetActive(false); });
}

void FillUp(const Ref<Image>& fill) {
  UiExt::SetActive(fill, true);
  fill->SetFillAmount(1);
}

// Creates a hidden panel that can fade. With an empty key it has no label, and the caller adds the
// content.
Ref<GameObject> AddFading(GameObject& parent, std::string_view name, std::string_view key = {}) {
  return CallbackRelay::AddFading(Ui::Hidden(parent, name, [&](GameObject& panel) {
    if (!key.empty()) Ui::Label(panel, "Text", key);
  }));
}

// Reuses the level view for an amount: `EntryStatusPanel::Refresh` passes the count of coins, gems
// or energy to `SetLevel`.
Ref<LevelBadgeView> AddCounter(GameObject& object, std::string_view icon, const Color& color, std::string_view key) {
  auto view = object.AddComponent<LevelBadgeView>();
  const Ref<SpriteByKeyImage> badge = WidgetTree::Sign(object, "Badge", icon, color);
  view->Badge = badge->GetGameObject();
  view->NumberText = Ui::Heading(object, "Number");
  view->SecondText = Ui::Label(object, "Caption", key);
  BoxLayout::Line(object);
  BoxLayout::KeepSize(*view->Badge, {32, 32});
  return view;
}

/// Makes the text amber while the player has something to do on the map.
Ref<Animator> MakeMark(const Ref<Text>& text) {
  // The returned function ignores its number argument, so each state has one fixed colour.
  const auto paint = [](const Color& color) {
    return [=](GameObject& object, float) { object.GetComponent<Text>()->SetColor(color); };
  };
  const auto animator = text->GetGameObject()->AddComponent<Animator>();
  // The two conditions are opposites, so one bool parameter switches between the states in both
  // directions.
  animator->Controller.State("Rest").Unless(StageModePanel::AttentionParam).Write(paint(UiSurface::Text));
  animator->Controller.State("Attention").When(StageModePanel::AttentionParam).Write(paint(UiSurface::Main));
  return animator;
}

// The mark starts inactive; `BeginStageMode` activates the one for the current stage. For stage 3
// the object is named "Stage3" and shows "3".
Ref<Animator> AddStageMark(GameObject& line, int stage) {
  const Ref<Text> number = Ui::Heading(line, FormatText("Stage{0}", stage));
  number->SetContent(FormatNumber(stage));
  number->GetGameObject()->SetActive(false);
  return MakeMark(number);
}

Ref<GameObject> AddHeader(GameObject& line, std::string_view name, std::string_view key) {
  const Ref<GameObject> header = CallbackRelay::AddFading(Ui::Heading(line, name, key)->GetGameObject());
  header->SetActive(false);
  return header;
}

Ref<TimedProgressView> BuildCountdown(GameObject& object) {
  auto view = object.AddComponent<TimedProgressView>();
  GameObject& lines = *Ui::Column(object, "Lines");
  BoxLayout::Stack(lines, 0);
  view->RunningPart = Ui::Note(lines, "Percent")->GetGameObject();
  view->OtherPart = Ui::Label(lines, "Resumed", "items.stage.resumed")->GetGameObject();
  view->RemainingLabel = Ui::Label(lines, "Remaining");
  view->RemainingMirror = Ui::Label(*Ui::Hidden(lines, "Mirror"), "Text");
  view->CaptionKey = {"items.stage.time_left"};
  view->Fill = FillBar::AddFill(lines, "Fill", UiSurface::Main);
  BoxLayout::KeepHeight(*view->Fill->GetGameObject(), FillBar::Thickness);
  return view;
}

Ref<RewardView> BuildRewardView(GameObject& object) {
  auto view = object.AddComponent<RewardView>();
  view->Fill = FillBar::AddFill(object, "Fill", UiSurface::Raised);
  // The picture and the words meet at this share of the width: 0 to 0.35 for the picture, 0.35 to
  // 1 for the name.
  constexpr float pictureShare = 0.35f;
  view->Icons = {Ui::Icon(Ui::Area(object, "Picture", {0, 0}, {pictureShare, 1}), "Icon")};
  view->NameText = Ui::Heading(Ui::Area(object, "Words", {pictureShare, 0}, {1, 1}), "Name");
  view->Tween = object.AddComponent<RectFillTween>();
  view->Tween->Targets = {view->Icons.front()->GetComponent<RectTransform>()};
  view->Tween->Targets.front()->SetSizeDelta({-100, -100});
  return view;
}

}  // namespace

Ref<ProgressCaption> ProgressCaption::Build(GameObject& object) {
  auto caption = object.AddComponent<ProgressCaption>();
  caption->Icons = {Ui::Icon(object, "Icon")};
  caption->Text = Ui::Label(object, "Text");
  BoxLayout::Line(object);
  BoxLayout::KeepSize(*caption->Icons.front()->GetGameObject(), {48, 48});
  return caption;
}

// An unknown item clears both the icon and the text, so nothing of the previous item stays
// visible.
void ProgressCaption::ShowFor(EntityId progressItem) {
  const ItemViewModel* item = ProgressItemViewModel::Find(progressItem);
  for (auto& icon : Icons) icon->SetKey(item ? item->IconKey : "");
  if (!item) return Text->SetContent("");
  // Adds the piece that the entry would give: with 2 of 5 pieces owned, the text ends in " 3/5".
  Text->SetContent(Template.Text() + FormatText(" {0}/{1}", std::int64_t{ProgressItemViewModel::Progress(*item)} + 1,
                                                ProgressItemViewModel::Target(*item)));
}

Ref<LevelBadgeView> EntryStatusPanel::BuildFirstCounter(GameObject& object) {
  return AddCounter(object, "coin", UiSurface::Coins, "items.stage.coins");
}
Ref<LevelBadgeView> EntryStatusPanel::BuildSecondCounter(GameObject& object) {
  return AddCounter(object, "gem", UiSurface::Gems, "items.stage.gems");
}
Ref<LevelBadgeView> EntryStatusPanel::BuildThirdCounter(GameObject& object) {
  return AddCounter(object, "prize", UiSurface::Text, "items.stage.energy");
}

// Each view is added to the fading panel itself, so `GetGameObject` of a view returns the object
// that `SetCurrent` fades. The scrollbar and the panels are siblings.
Ref<EntryStatusPanel> EntryStatusPanel::Build(GameObject& object) {
  auto panel = object.AddComponent<EntryStatusPanel>();
  panel->Scrollbar = Ui::Add<platform::Scrollbar>(object, "Scrollbar");
  panel->EmptyPanel = AddFading(object, "Empty", "items.stage.choose");
  panel->CounterPanelA = BuildFirstCounter(*AddFading(object, "First"));
  panel->CounterPanelB = BuildSecondCounter(*AddFading(object, "Second"));
  panel->CounterPanelC = BuildThirdCounter(*AddFading(object, "Third"));
  panel->ItemPanel = ItemNameRow::Build(*AddFading(object, "Container"));
  panel->CustomPanel = ProgressCaption::Build(*AddFading(object, "Part"));
  return panel;
}

void EntryStatusPanel::ShowAll() {
  UiExt::SetActive(Scrollbar, true);
  Scrollbar->SetValue(1);
  SetCurrent(EmptyPanel);
}

// Deactivates the old panel unless it is the one to show; the same panel simply fades in again.
// `Current` must be set before `FadeIn`, so that a later `Bind` hides the right panel.
void EntryStatusPanel::SetCurrent(const Ref<GameObject>& panel) {
  if (Current && Current != panel) Current->SetActive(false);
  Current = panel;
  FadeIn(panel);
}

// Stores the entry first, then fades out `Current` and lets `Refresh` read `Entry` in the
// callback. If another `Bind` comes during the fade, the later entry is therefore shown. `Current`
// must already be set, which `ShowAll` does when the panel is enabled.
void EntryStatusPanel::Bind(std::optional<ListEntryState> entry) {
  Entry = std::move(entry);
  CallbackRelay::HideThen(Current, [self = Ref<EntryStatusPanel>(this)] { self->Refresh(); });
}

void EntryStatusPanel::Refresh() {
  if (!Entry) return SetCurrent(EmptyPanel);
  auto showCount = [&](const Ref<LevelBadgeView>& counter, std::int64_t count) {
    SetCurrent(counter->GetGameObject());
    counter->SetLevel(count);
  };
  // `StatusCode` returns `Container` or `Progress` only if `RefA` or `RefB` is present, so the
  // calls of `value()` below cannot throw.
  switch (Entry->StatusCode()) {
    case ListEntryState::FirstCount:
      return showCount(CounterPanelA, Entry->CountA);
    case ListEntryState::SecondCount:
      return showCount(CounterPanelB, Entry->CountB);
    case ListEntryState::ThirdCount:
      return showCount(CounterPanelC, Entry->CountC);
    case ListEntryState::Container:
      SetCurrent(ItemPanel->GetGameObject());
      return ItemPanel->ShowById(Entry->RefA.value().Id);
    case ListEntryState::Progress:
      SetCurrent(CustomPanel->GetGameObject());
      return CustomPanel->ShowFor(Entry->RefB.value().Id);
    case ListEntryState::None:
      throw ArgumentError("the entry has no reward");
  }
}

// `reward.Id` names the progress item, but the icon and the name come from the item linked to it.
// That link must exist; `StageScreen::FindReadyReward` checks it before a reward gets here. The
// amount is not shown.
void RewardView::Show(const IdAmount& reward) {
  const auto item = ProgressItemViewModel::LinkedItem(Registry->At(reward.Id));
  for (auto& icon : Icons) icon->SetKey(item->IconKey);
  NameText->SetContent(item->Name());
  FillUp(Fill);
  // Rewinds the tween before enabling it, so each reward plays the animation from the start.
  Tween->Restart();
  Tween->SetEnabled(true);
}

// Creates the header, the progress line and the sub-panels, which share the body area. The marks
// are numbered from 1 to `stages`, so the mark at index 0 shows "1".
Ref<StageModePanel> StageModePanel::Build(GameObject& object, int stages) {
  auto panel = object.AddComponent<StageModePanel>();
  GameObject& header = *Ui::Row(object, "Header");
  header.GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, 0, HeaderHeight);
  BoxLayout::Line(header);
  panel->HeaderShow = AddHeader(header, "Stage", "items.stage.header");
  for (int stage = 1; stage <= stages; ++stage) panel->StageMarks.push_back(AddStageMark(header, stage));
  panel->HeaderHide = AddHeader(header, "End", "items.stage.end_header");
  const Ref<SpriteByKeyImage> done = Ui::Icon(header, "AllDone");
  done->Key = "check";
  BoxLayout::KeepSize(*done->GetGameObject(), {24, 24});
  panel->AllDoneMark = done->GetGameObject();
  panel->AllDoneMark->SetActive(false);
  panel->AttentionObject = AddFading(object, "Attention");
  panel->ProgressFill = FillBar::AddFill(object, "Fill", UiSurface::Main);
  panel->ProgressFill->GetRectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, HeaderHeight, 4);

  GameObject& body = *Ui::Child(object, "Body");
  body.GetComponent<RectTransform>()->SetOffsetMax({0, -HeaderHeight - Gap::Inside});
  const auto addEnd = [&](std::string_view name, std::string_view key) {  // `StageScreen` adds a button here
    const Ref<GameObject> end = AddFading(body, name);
    BoxLayout::Stack(*end, 0)->SetSpacing(Gap::Inside);
    Ui::Label(*end, "Text", key);
    return end;
  };
  panel->EntryDetailsView = EntryStatusPanel::Build(*AddFading(body, "Details"));
  panel->Countdown = BuildCountdown(*AddFading(body, "Countdown"));
  panel->CompleteView = addEnd("Complete", "items.stage.complete");
  panel->AllDoneView = addEnd("AllDone", "items.stage.all_done");
  panel->RewardView = BuildRewardView(*AddFading(body, "Reward"));
  return panel;
}

// `ApplyMode` colours these texts together with the stage marks, but the panel does not hide or
// show them.
void StageModePanel::AddMark(const Ref<Text>& text) { ExtraMarks.push_back(MakeMark(text)); }

// `ShowAll` comes last, so that the details start with the empty panel and not with the entry
// shown before.
void StageModePanel::ShowMissing(int stage) {
  BeginStageMode(stage, Missing);
  ShowSubPanel(EntryDetailsView->GetGameObject(), Missing);
  EntryDetailsView->ShowAll();
}

void StageModePanel::ShowCountdown(int stage, GameTime endTime, float duration) {
  BeginStageMode(stage, Running);
  // Must run before `ShowSubPanel`: here `mode` is still the previous mode, and the last argument
  // tells the countdown whether it follows `Missing` or `Reward`. Afterwards `mode` would be
  // `Running` and the argument false.
  Countdown->Start(endTime, duration, mode == Missing || mode == Reward);
  ShowSubPanel(Countdown->GetGameObject(), Running);
}

void StageModePanel::ShowStageComplete(int stage) {
  BeginStageMode(stage, StageComplete);
  // `ApplyMode` has already made the line visible for this mode; this sets it to its full length.
  FillUp(ProgressFill);
  ShowSubPanel(CompleteView, StageComplete);
}

// Does the work of `BeginStageMode` the other way round: no stage mark, the check mark on, and the
// end header in place of the stage header. The stage marks are hidden before `ApplyMode`, which
// skips inactive ones.
void StageModePanel::ShowAllDone() {
  for (auto& mark : StageMarks) UiExt::SetActive(mark, false);
  AllDoneMark->SetActive(true);
  ApplyMode(AllDone);
  FadeIn(HeaderHide);
  FadeOut(HeaderShow);
  ShowSubPanel(AllDoneView, AllDone);
}

void StageModePanel::ShowReward(int stage, const IdAmount& reward) {
  BeginStageMode(stage, Reward);
  ShowSubPanel(RewardView->GetGameObject(), Reward);
  RewardView->Show(reward);
}

// Hides the parts at once, without fades. With `CurrentSubPanel` null, the next `ShowSubPanel`
// does not wait for an old panel to hide, and with the mode `Nothing` it reports the new mode.
// `ModeChanged` is not called here.
void StageModePanel::Reset() {
  mode = Nothing;
  CurrentSubPanel = nullptr;
  Switching = false;
  for (auto& part : {AllDoneView, CompleteView, Countdown->GetGameObject(), EntryDetailsView->GetGameObject(),
                     RewardView->GetGameObject(), AllDoneMark, ProgressFill->GetGameObject(), HeaderShow, HeaderHide}) {
    part->SetActive(false);
  }
}

// Ignores selections while a sub-panel is fading or when another one is visible. An entry without
// a reward is passed on as no entry, because `EntryStatusPanel::Refresh` would throw for it.
void StageModePanel::OnSelectionChanged(const std::optional<ListEntryState>& entry) {
  const bool givesNothing = entry && entry->StatusCode() == ListEntryState::None;
  if (!Switching && CurrentSubPanel == EntryDetailsView->GetGameObject())
    EntryDetailsView->Bind(givesNothing ? std::nullopt : entry);
}

void StageModePanel::BeginStageMode(int stage, int next) {
  AllDoneMark->SetActive(false);
  const int count = static_cast<int>(StageMarks.size());
  // Stages count from 0, and stages past the end keep the last mark: with 5 marks, stage 0 shows
  // "1", and stages 4 and 7 both show "5".
  for (int i = 0; i < count; ++i) UiExt::SetActive(StageMarks[i], i == std::min(stage, count - 1));
  FadeIn(HeaderShow);
  FadeOut(HeaderHide);
  // Comes after the marks are switched, since `ApplyMode` sets the colour of active marks only.
  ApplyMode(next);
}

void StageModePanel::ApplyMode(int next) {
  const bool wantsAttention = IsAttentionMode(next);
  wantsAttention ? FadeIn(AttentionObject) : FadeOut(AttentionObject);
  UiExt::SetActive(ProgressFill, wantsAttention);
  for (auto* marks : {&StageMarks, &ExtraMarks}) {
    for (auto& mark : *marks) {
      // Skips marks whose animator is not running. A stage mark gets its value when
      // `BeginStageMode` next shows it.
      if (auto animator = mark->GetComponent<Animator>(); animator->IsActiveAndEnabled())
        animator->SetBool(AttentionParam, wantsAttention);
    }
  }
}

// With a sub-panel on screen, the new one waits for its fade; otherwise it appears at once.
// Showing the same panel again fades it out and in.
void StageModePanel::ShowSubPanel(const Ref<GameObject>& panel, int next) {
  if (CurrentSubPanel) {
    Switching = true;
    CallbackRelay::HideThen(CurrentSubPanel,
                            [self = Ref<StageModePanel>(this), panel] { self->SetCurrentSubPanel(panel); });
  } else {
    SetCurrentSubPanel(panel);
  }
  // Stores the new mode before the call, so `Mode()` is already right inside `ModeChanged`. A
  // repeated mode is not reported, and the call does not wait for the fade.
  if (std::exchange(mode, next) != next && ModeChanged) ModeChanged(next);
}

// Ends the switch: from here on `OnSelectionChanged` accepts selections again if the details are
// shown.
void StageModePanel::SetCurrentSubPanel(const Ref<GameObject>& panel) {
  if (CurrentSubPanel && CurrentSubPanel != panel) CurrentSubPanel->SetActive(false);
  CurrentSubPanel = panel;
  Switching = false;
  FadeIn(panel);
}

}  // namespace game
