/*
 * Builds the chat window in code and runs it: a preview line in the footer, and a window with
 * tabs, a header, lines and an input. Open, Collapse and Hide all go through ShowParts, which
 * switches the visible parts. Messages arrive through AddLine or Rebuild, which keep at most
 * MaxLines lines, and typed text leaves as an event from SendText. Much of the scrolling, focusing
 * and resizing has to wait for the layout or for the end of an input event, so methods set frame
 * countdowns, and Update does the work as they run down.
 */
#include "account/chat/chat_log.h"

#include <algorithm>

#include "audio/players/sound_prefabs.h"
#include "framework/engine/system_target.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/animation/animator.h"
#include "platform/machine/input.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/linear_layout_group.h"
#include "services/boot/engine_access.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/input/wheel_guard.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/menu/footer_areas.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/text/color_tags.h"
#include "ui/text_input/enter_key_sound.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

namespace {

// InputMargin is added to the height of the typed text. With the base height of 60, the input
// starts to grow once the text is higher than 60 - 36 = 24.
constexpr float BarHeight = 48, InputMargin = 36;
constexpr int LongestMessage = 400;

// Changes the group without deactivating its object, so the components inside keep running. IsOpen
// reads the Interactable flag that is set here.
void SetShown(CanvasGroup& group, bool shown) {
  group.Alpha = shown ? 1 : 0;
  group.Interactable = group.BlocksRaycasts = shown;
}

bool IsHeld(KeyCode left, KeyCode right) { return Input::GetKey(left) || Input::GetKey(right); }

/// Fades in the inner window when it opens. The object itself may fade together with its surroundings.
Controller WindowClips() {
  Controller clips;
  clips.State("Rest").Unless(ShownFlag);
  // The clip looks up the ChatLog on the animated object, so the Animator has to sit on the same
  // object. Closing has no fade, because SetShown sets the alpha to 0 at once.
  clips.State("Shown", 0.2f).When(ShownFlag).Write([](GameObject& object, float part) {
    object.GetComponent<ChatLog>()->InputGroup->Alpha = part;
  });
  return clips;
}

/// Builds the line in the footer, with the latest message and the number of unread ones.
void BuildPreview(GameObject& window, const Ref<ChatLog>& log) {
  // The preview text starts behind the icon and ends badgeWidth before the right edge, which
  // leaves room for the unread number and its caption.
  constexpr float iconSize = 24, textStart = Gap::Edge + iconSize + Gap::Inside, badgeWidth = 148;
  const Ref<Button> open = Ui::Action(window, "Open", {}, log, &ChatLog::Open);
  // The button's image is invisible but still catches the pointer, so a click anywhere on the line
  // opens the chat.
  open->GetComponent<Image>()->SetColor(Color::Clear);
  log->CollapsedOnlyObject = open->GetGameObject();
  UiArea().CutBottom(MenuScene::FooterHeight).Place(*log->CollapsedOnlyObject);
  log->CollapsedGroup = Ui::Add<CanvasGroup>(*log->CollapsedOnlyObject, "Collapsed");
  GameObject& line = *log->CollapsedGroup->GetGameObject();
  const Ref<SpriteByKeyImage> icon = WidgetTree::Sign(line, "Icon", "chat", UiSurface::QuietText);
  Ui::Place(*icon->GetGameObject(), {0, 0.5f}, {Gap::Edge + iconSize / 2, 0}, {iconSize, iconSize});
  Ui::Child(line, "Last", [&](GameObject& room) {
    Ui::Inset(room, textStart, badgeWidth);
    room.AddComponent<Image>()->SetColor(Color::Clear);
    // The mask needs an image to cut the text, but this one should not take the pointer from the
    // button behind it.
    room.GetComponent<Image>()->RaycastTarget = false;
    room.AddComponent<Mask>();
    log->PreviewText = Ui::Label(room, "Preview");
    // A long message stays on one line and is cut off by the mask instead of wrapping out of the
    // footer.
    log->PreviewText->SetLineBreaks(false);
  });
  log->BadgeText = Ui::HiddenLabel(line, "Unread");
  log->BadgeObject = log->BadgeText->GetGameObject();
  Ui::Place(*log->BadgeObject, {1, 0.5f}, {-Gap::Small - 16, 0}, {32, iconSize});
  // The caption is right-aligned, so that it ends next to the number in each language.
  Ui::Child(*log->BadgeObject, "Caption", [](GameObject& caption) {
    // The caption is a child of the badge, so RefreshBadge shows and hides both together.
    Ui::Place(caption, {0, 0.5f}, {-50, 0}, {84, iconSize});
    BoxLayout::Line(caption)->SetChildAlignment(TextAnchor::MiddleRight);
    const Ref<Image> dot = Ui::Picture(caption, "New");
    dot->SetColor(UiSurface::Main);
    BoxLayout::KeepSize(*dot->GetGameObject(), {10, 10});
    Ui::Label(caption, "Text", "chat.unread");
  });
}

/// Adds a row whose children have their preferred widths. One of them can take the remaining width.
Ref<GameObject> AddRow(GameObject& parent, std::string_view name, int inside) {
  const Ref<GameObject> row = Ui::Row(parent, name);
  const auto layout = row->GetComponent<HorizontalLayoutGroup>();
  layout->SetPadding({inside, inside, 0, 0});
  layout->SetChildForceExpandWidth(false);
  return row;
}

/// Builds the tabs, which are as wide as their names. If there are too many, they scroll.
void BuildTabs(GameObject& tabs, const Ref<ChatLog>& log) {
  tabs.AddComponent<Image>()->SetColor(Color::Clear);  // invisible, so that the mouse wheel also works between the tabs
  tabs.AddComponent<Mask>();
  log->TabScroll = tabs.AddComponent<ScrollRect>();
  log->TabScroll->Vertical = false;
  log->TabScroll->ScrollSensitivity = 80;  // half a tab
  const Ref<GameObject> row = AddRow(tabs, "All", 0);
  log->TabScroll->Content = row->GetComponent<RectTransform>();
  // Pins the row to the left edge, so that it grows to the right when the fitter widens it.
  // ScrollToTab then only has to change the X position.
  log->TabScroll->Content->SetAnchorMax({0, 1});
  log->TabScroll->Content->SetPivot({0, 0.5f});
  row->AddComponent<ContentSizeFitter>()->SetHorizontalFit(FitMode::PreferredSize);
  // These numbers have to match the results of GroupOf. Each group has its own row, so a party tab
  // (group 1) stands left of the direct tabs (group 2) even if it is created after them.
  for (int group : {0, 1, 2})
    log->TabParents.push_back({Ui::Row(*row, FormatText("Group{0}", group))->GetTransform(), group});
}

void BuildHeader(GameObject& page, UiArea& rest, const Ref<ChatLog>& log) {
  constexpr int inside = static_cast<int>(Gap::Inside);
  const Ref<GameObject> tabs = Ui::Child(page, "Tabs"), header = AddRow(page, "Header", inside);
  // Each cut takes its strip from the top of what is left, so the tabs come first and the header
  // lies below them. The caller goes on with the smaller area.
  for (const auto& bar : {tabs, header}) rest.CutTop(BarHeight).Place(*bar);
  BuildTabs(*tabs, log);
  log->HeaderBadge = Ui::Child(*header, "Badge");
  log->HeaderIcon = Ui::Icon(*log->HeaderBadge, "Icon");
  log->DirectHeaderBadge = Ui::Hidden(*header, "Partner");
  log->HeaderIcon2 = Ui::Icon(*log->DirectHeaderBadge, "Icon");
  // SetHeader shows one of the two badges at a time. Their equal widths keep the title in place
  // when they change.
  for (const auto& badge : {log->HeaderBadge, log->DirectHeaderBadge}) BoxLayout::KeepWidth(*badge, 24);
  log->HeaderText = Ui::Heading(*header, "Title");
  // The title takes the remaining width, which pushes the collapse button to the right end of the
  // header.
  BoxLayout::TakeRest(*log->HeaderText->GetGameObject());
  log->OpenOnlyObject = Ui::Hidden(*header, "Controls");
  BoxLayout::KeepWidth(*log->OpenOnlyObject, 40);
  ButtonLook::IconOnly(Ui::Action(*log->OpenOnlyObject, "Collapse", "chat.collapse", log, &ChatLog::Collapse), "down");
}

void BuildLines(GameObject& page, const UiArea& area, const Ref<ChatLog>& log) {
  const Ref<GameObject> view = Ui::Child(page, "Lines");
  log->Scroll = WidgetTree::BuildScrollView(*view);
  area.Place(*view);
  log->Scroll->OnValueChanged.Wire(log, &ChatLog::OnScroll);
  log->Content = log->Scroll->Content;
  GameObject& content = *log->Content->GetGameObject();
  // Rebuild makes the lines invisible through this group until their layout is ready.
  content.AddComponent<CanvasGroup>();
  const auto lines = content.AddComponent<VerticalLayoutGroup>();
  lines->SetPadding({static_cast<int>(Gap::Inside), static_cast<int>(Gap::Inside), 8, 8});
  lines->SetSpacing(Gap::Small);
  // Makes the content as high as its lines. DropOldestLineAbove relies on this when it compares
  // heights.
  content.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  log->OwnLinePrefabWithHeader = ChatLineView::Prefab(true, true);
  log->OwnLinePrefab = ChatLineView::Prefab(true, false);
  log->LinePrefabWithHeader = ChatLineView::Prefab(false, true);
  log->LinePrefab = ChatLineView::Prefab(false, false);
}

void BuildInput(GameObject& page, const UiArea& bar, const Ref<ChatLog>& log) {
  const Ref<GameObject> area = AddRow(page, "InputArea", static_cast<int>(Gap::Small));
  area->SetActive(false);
  log->InputRect = area->GetComponent<RectTransform>();
  // With the pivot at the bottom, a higher input grows upwards and its lower edge stays where it
  // is.
  log->InputRect->SetPivot({0.5f, 0});
  bar.Place(*area);
  log->TextInput = Ui::Input(*area, "Input", "chat.type", LongestMessage);
  // In this mode the text can have several lines, but Enter submits it. Line breaks are therefore
  // added in OnSubmit.
  log->TextInput->LineType = InputLineType::MultiLineSubmit;
  log->TextInput->OnSubmit.Wire(log, &ChatLog::OnSubmit);
  log->TextInput->OnValueChanged.Wire(log, &ChatLog::OnInputChanged);
  BoxLayout::TakeRest(*log->TextInput->GetGameObject());
  const Ref<EnterKeySound> sound = log->TextInput->GetGameObject()->AddComponent<EnterKeySound>();
  sound->SourcePrefab = SourcePrefab({"Enter", 0.2f, GameMixers::Get().MenuSounds});
  sound->Clip = sound->SourcePrefab->Clip;
  const Ref<Button> send = Ui::Action(*area, "Send", "chat.send", log, &ChatLog::OnSendButton);
  // The send button and the notice below stand for the two states of SetInputAvailable, which
  // shows one and hides the other.
  log->InputAvailableObject = ButtonLook::IconOnly(send, "next")->GetGameObject();
  log->InputUnavailableObject = Ui::HiddenLabel(*area, "Silenced", "chat.silenced")->GetGameObject();
}

}  // namespace

Ref<ChannelTab> ChannelTab::Prefab() {
  return Ui::Prefab<ChannelTab>("ChannelTab", [](ChannelTab& tab, GameObject& root) {
    root.AddComponent<EntityBehaviour>();
    UiSurface::Control(root);
    const auto row = root.AddComponent<HorizontalLayoutGroup>();
    row->SetPadding({static_cast<int>(Gap::Inside), static_cast<int>(Gap::Inside), 0, 0});
    row->SetSpacing(Gap::Small);
    row->SetChildForceExpandWidth(false);
    ClickedControls::Add<Button>(root)->OnClick.Wire(Ref(&tab), &ChannelTab::OnClick);
    ControlLook::AddTo(root);
    tab.Icon = Ui::Icon(root, "Icon");
    BoxLayout::KeepWidth(*tab.Icon->GetGameObject(), 20);
    tab.ColourTarget = tab.Title = Ui::Label(root, "Title");
    tab.Title->SetLineBreaks(false);
    // Needs the button and ColourTarget, so it has to come after both are set.
    tab.ShowNormal();
    tab.UnreadText = Ui::HiddenLabel(root, "Unread");
    tab.UnreadText->SetColor(UiSurface::Main);
    tab.UnreadMarker = tab.UnreadText->GetGameObject();
  });
}

void ChannelTab::ShowSelected() const {
  ColourTarget->SetColor(SelectedColour);
  ControlLook::SetChosen(*this, true);
  GetComponent<Button>()->SetEnabled(false);  // a click would change nothing
}
// Has to be called on the tab that loses the selection, because ShowSelected disabled its button
// and it could not be clicked again.
void ChannelTab::ShowNormal() const {
  ColourTarget->SetColor(NormalColour);
  ControlLook::SetChosen(*this, false);
  GetComponent<Button>()->SetEnabled(true);
}

// Hides the marker at 0, so a channel that has been read shows no number.
void ChannelTab::SetUnread(int count) {
  UnreadCount = count;
  UnreadMarker->SetActive(count > 0);
  UnreadText->SetContent(FormatNumber(count));
}

void ChannelTab::OnClick() const { EngineAccess::SendEventToOwnEntity<ChannelSelected>(Channel); }

// Tells the channel that its view is gone, but only if this tab is still the one registered on a
// living channel. A tab that was never given a channel, or whose channel already has another tab,
// stays silent.
void ChannelTab::OnDestroy() {
  const bool isBound = Channel && Channel->IsAlive() && Channel->TryGetComponentOf<ChannelTab>() == this;
  if (isBound) EngineAccess::SendEventToBoundEntity<ChatViewClosed>(Channel);
}

Ref<ChatLog> ChatLog::Build(GameObject& object) {
  const Ref<ChatLog> log = object.AddComponent<ChatLog>();
  object.AddComponent<Animator>()->Controller = WindowClips();
  BuildPreview(object, log);
  log->InputGroup = Ui::Add<CanvasGroup>(object, "Window");
  GameObject& page = *log->InputGroup->GetGameObject();
  UiSurface::Window(page);
  UiArea rest;
  BuildHeader(page, rest, log);
  // The input takes its strip from the bottom before the lines get the rest. In the other order,
  // the lines would cover the whole area.
  const UiArea input = rest.CutBottom(static_cast<float>(log->InputBaseHeight));
  BuildLines(page, rest, log);
  // Comes after the lines, so that an input that has grown upwards is drawn over them.
  BuildInput(page, input, log);
  const Ref<ChannelTab> tab = ChannelTab::Prefab();
  // The first entry is also the fallback of StyleOf for types that are not listed, so it has to
  // stay first.
  log->Styles = {{0, Color::White, "chat", {"chat.general"}, tab},  // for the channels of a battle
                 {ChannelTypes::General, Color::White, "chat", {"chat.general"}, tab},
                 {ChannelTypes::News, {1, 0.75f, 0.3f, 1}, "news", {"chat.news"}, tab},
                 {ChannelTypes::Direct, {0.9f, 0.5f, 1, 1}, "friend", {"chat.direct"}, tab},
                 {ChannelTypes::Room, {0.35f, 0.8f, 1, 1}, "door", {"chat.room"}, tab},
                 {ChannelTypes::Party, {0.5f, 1, 0.5f, 1}, "players", {"chat.party"}, tab}};
  // Has to be last, because ShowParts uses both groups, the header's controls, the animator and
  // the text input.
  log->Collapse();
  return log;
}

Ref<ChatLog> ChatLog::BuildForMenu(GameObject& parent) {
  const Ref<GameObject> object = Ui::Child(parent, "Chat", [](GameObject& window) {
    constexpr float height = 500;
    UiArea().CutLeft(FooterAreas::ChatWidth).CutBottom(height).Place(window);
    Ui::OwnEntity(window);
    Build(window)->InputRect->GetGameObject()->SetActive(true);
    window.AddComponent<MenuChatMarker>();
    window.AddComponent<TutorialRunningNotice>()->OnRunning.Wire(window.GetComponent<ChatLog>(),
                                                                 &ChatLog::CollapseIfShown);
  });
  return object->GetComponent<ChatLog>();
}

// Sets the parts for one of three states: open (true, false), collapsed (false, true) or hidden
// (false, false). Changes of state have to go through here, so that IsHidden, the groups, the
// animator and the back key agree.
void ChatLog::ShowParts(bool open, bool collapsed) {
  // First, because the selected control can disappear with the collapsed chat.
  if (open) BackOverride::Take(this, &ChatLog::Collapse);
  IsHidden = !open && !collapsed;
  SetShown(*InputGroup, open);
  SetShown(*CollapsedGroup, collapsed);
  CollapsedOnlyObject->SetActive(collapsed);
  OpenOnlyObject->SetActive(open);
  GetComponent<Animator>()->SetBool(ShownFlag, open);
  // The rest applies only to closing: it gives back the back key and ends the typing.
  if (open) return;
  BackOverride::Leave(*this);
  TextInput->DeactivateInputField();  // so that keys no longer write into the chat
}

void ChatLog::Open() {
  openedIn = Time::FrameCount();
  ShowParts(true, false);
  // Restarts the countdown, so that a log that follows its newest line is scrolled to the end once
  // the opened window has its layout. A player who was reading older lines stays there.
  OnContentChanged();
  RefreshChildren();
  TextInput->ActivateInputField();
  EngineAccess::SendEvent(ChatOpened(), *SystemTarget::Create());
}

void ChatLog::Collapse() { ShowParts(false, true); }
void ChatLog::Hide() { ShowParts(false, false); }

// A hidden chat stays hidden, whereas a plain Collapse would bring its preview back.
void ChatLog::CollapseIfShown() {
  if (!IsHidden) Collapse();
}

int ChatLog::RefreshChildren() const {
  const auto texts = InputGroup->GetComponentsInChildren<TextLinkHandler>(true);
  for (const auto& text : texts) text->Refresh();
  return static_cast<int>(texts.size());
}

// Applies the current state of the menu without waiting for the next change. Without an active
// menu, or while the tutorial is shown, the chat stays as it is.
void ChatLog::ApplyScreenState() {
  const auto menu = ScreenStateManager::Instance();
  const auto tutorial = TutorialOverlay::Instance();
  if (menu && menu->IsActiveAndEnabled() && !(tutorial && tutorial->IsShown))
    OnScreenStateChanged(static_cast<int>(menu->State()));
}

// The listed states hide the chat, and each other state collapses it. A change of screen therefore
// also closes an open chat, and nothing here opens it again.
void ChatLog::OnScreenStateChanged(int code) {
  using enum ScreenState;
  constexpr std::array hiding{Overlay, BattleResult, Offer, OtherPlayers, Message};
  std::ranges::count(hiding, static_cast<ScreenState>(code)) > 0 ? Hide() : Collapse();
}

void ChatLog::SetInputAvailable(bool available) const {
  InputAvailableObject->SetActive(available);
  TextInput->GetGameObject()->SetActive(available);
  InputUnavailableObject->SetActive(!available);
}

void ChatLog::SuppressWheelWhileOpen() const {
  if (IsOpen()) WheelGuard::SuppressOnce();
}

// The request names no channel, so the window does not have to know which one is selected.
void ChatLog::SendText(std::string_view text) {
  ChatSendRequest request;
  request.Text = text;
  EngineAccess::SendEvent(request, *SystemTarget::Create());
}

void ChatLog::OnSubmit() {
  resizeCountdown = 2;  // frames until the editing continues, because both Enter keys end the editing after this call
  // A submit without the Return key, such as one from the keypad's Enter, sends nothing. The
  // countdown set above just lets the player go on typing.
  if (!Input::GetKey(KeyCode::Return) && !Input::GetKeyDown(KeyCode::Return)) return;
  if (!IsHeld(KeyCode::LeftControl, KeyCode::RightControl) && !IsHeld(KeyCode::LeftShift, KeyCode::RightShift))
    return OnSendButton();
  // With the default limits, a sixth line break is refused, and so is a break in a text that
  // already has 200 characters.
  const bool hasRoom = lineBreakCount < MaxLineBreaks && TextLength(TextInput->Text()) < MaxLengthForLineBreak;
  if (!hasRoom) return;
  // The break goes to the end of the text, not to the cursor. Update also moves the cursor to the
  // end when it resumes the editing.
  TextInput->SetText(TextInput->Text() + "\n");
  ++lineBreakCount;
  // One frame more than above. This has to follow SetText, because a change of the text can call
  // OnInputChanged, which sets the countdown to 1.
  resizeCountdown = 3;
}

void ChatLog::OnSendButton() {
  SendText(TextInput->Text());
  TextInput->ActivateInputField();
  ClearInput();
  // The player wants to see their own message, even after reading older lines. The scrolling
  // itself starts when the line is added.
  StickToBottom = true;
  resizeCountdown = 2;  // frames, because the Return key ends the editing after this call
}

// Text, height and break count belong together: a count left over from the last message would use
// up the line breaks of the next one.
void ChatLog::ClearInput() {
  TextInput->SetText("");
  ResetInputHeight();
  lineBreakCount = 0;
}

void ChatLog::SetInputHeight(float height) const { InputRect->SetSizeDelta({InputRect->SizeDelta().X, height}); }

// Adds the line as the last child of the content, but not to Lines. That is left to the caller,
// because DropOldestLine puts its line at the front.
Ref<ChatLineView> ChatLog::CreateLine(const ChatMessage& message, bool withHeader) {
  OnContentChanged();
  const auto& own = withHeader ? OwnLinePrefabWithHeader : OwnLinePrefab;
  const auto& other = withHeader ? LinePrefabWithHeader : LinePrefab;
  const Ref<ChatLineView> line = Instantiate(message.IsOwn ? own : other, Content);
  line->Bind(message);
  return line;
}

// Needs at least two lines, because it looks at the new first line after the removal. AddLine
// calls it only with MaxLines lines.
void ChatLog::DropOldestLine() {
  // Destroyed at once, not at the end of the frame, because DropOldestLineAbove measures the
  // height right afterwards.
  DestroyImmediate(Lines.front()->GetGameObject());
  Lines.erase(Lines.begin());
  if (Lines.front()->HasHeader) return;
  // The new first line continued the one that was removed, so nothing would name its sender any
  // more. It is replaced by a line with a header, and the old one has to live until its message
  // has been bound to the new one.
  const Ref<ChatLineView> headless = std::exchange(Lines.front(), CreateLine(*Lines.front()->Message, true));
  DestroyImmediate(headless->GetGameObject());
  // CreateLine appended the replacement below the newest line, so it has to move to the top.
  Lines.front()->GetTransform()->SetAsFirstSibling();
}

/// Removes the oldest line, but keeps the scroll position for a player who reads older lines.
void ChatLog::DropOldestLineAbove() {
  const Ref<RectTransform>& lines = Scroll->Content;
  const auto height = [&] {
    // Without this, the height would still be that of the last layout, and the difference below
    // would be wrong.
    LayoutRebuilder::ForceRebuildLayoutImmediate(lines);
    return lines->Rect().Height;
  };
  const float before = height();
  DropOldestLine();
  // If the height falls from 1000 to 960, the content moves by -40, which makes up for the space
  // that was lost above.
  lines->SetAnchoredPosition(lines->AnchoredPosition() + Vector2(0, height() - before));
}

void ChatLog::AddLine(const ChatMessage& message) {
  // Makes room first, so there are never more than MaxLines lines. A log that follows its newest
  // line is scrolled to the end anyway and can skip the costly measuring.
  if (Lines.size() == MaxLines) StickToBottom ? DropOldestLine() : DropOldestLineAbove();
  const ChatMessage* last = Lines.empty() ? nullptr : &*Lines.back()->Message;
  // A second message in a row from the same sender in the same channel gets no header. The first
  // line, a system message and a change of channel do.
  const bool continues =
      last && !message.IsSystem && last->SenderName == message.SenderName && last->ChannelId == message.ChannelId;
  Lines.push_back(CreateLine(message, !continues));
}

void ChatLog::Rebuild(std::int32_t, const std::vector<ChatMessage>& messages) {
  Content->GetComponent<CanvasGroup>()->Alpha = 0;
  // Comes before the new lines, so that they count as followed. It also starts the countdown that
  // makes the content visible again, even if there are no messages.
  ScrollToNewest();
  ClearInput();
  // Empties Lines before the new ones are added, so the first message finds no predecessor and
  // gets a header.
  for (const auto& line : std::exchange(Lines, {})) DestroyImmediate(line->GetGameObject());
  // Of 70 messages, only the last 50 get lines. The minimum is needed because a span must not be
  // asked for more elements than it has.
  for (const ChatMessage& message : std::span(messages).last(std::min(messages.size(), MaxLines))) AddLine(message);
  if (IsOpen()) TextInput->ActivateInputField();  // so that the player can continue typing
}

void ChatLog::FormatLine(const ChatMessage& message) const {
  PreviewText->SetContent(message.PreviewText([this](std::int32_t type) { return ColourOf(type); }));
}

void ChatLog::ScrollToNewest() {
  StickToBottom = true;
  lastScrollY = 0;
  OnContentChanged();
}

// Update scrolls down in the third frame from here, when the layout has settled. Each further line
// restarts the wait.
void ChatLog::OnContentChanged() {
  if (StickToBottom) scrollCountdown = 3;
}

// Decides whether the log follows its newest line; a Y of 0 is the bottom and 1 the top. Scrolling
// from 0 to 0.3 stops the following, and coming back to 0.05 resumes it. While the countdown runs,
// a movement comes from new lines rather than from the player and cannot stop it.
void ChatLog::OnScroll(Vector2 position) {
  const float y = position.Y, before = std::exchange(lastScrollY, y);
  if (!StickToBottom) {
    StickToBottom = y <= 0.1f;
  } else if (scrollCountdown == 0 && y > 0.1f && y != before && y <= 0.99f) {  // at 1, all lines fit into the window
    StickToBottom = false;
  }
}

// Treats a negative count as 0, which hides the badge. A count of 99 is shown as it is, 100 as
// "99+".
void ChatLog::SetUnreadTotal(int count) {
  UnreadTotal = std::max(count, 0);
  RefreshBadge();
  BadgeText->SetContent(UnreadTotal <= 99 ? FormatNumber(UnreadTotal) : "99+");
}

// Returns a reference into Styles, so the list must not be empty and must not change while the
// result is in use.
const ChannelStyle& ChatLog::StyleOf(std::int32_t channelType) const {
  const auto style = std::ranges::find(Styles, channelType, &ChannelStyle::Type);
  return style == Styles.end() ? At(Styles, 0) : *style;
}

// General, news and unknown types share group 0. BuildTabs needs a row for each number returned
// here.
int ChatLog::GroupOf(std::int32_t channelType) {
  if (channelType == ChannelTypes::Direct) return 2;
  return channelType == ChannelTypes::Room || channelType == ChannelTypes::Party ? 1 : 0;
}

Ref<ChannelTab> ChatLog::CreateTab(std::int32_t channelType) const {
  const auto group = std::ranges::find(TabParents, GroupOf(channelType), &TabParent::Group) - TabParents.begin();
  const ChannelStyle& style = StyleOf(channelType);
  const Ref<ChannelTab> tab = Instantiate(style.TabPrefab, At(TabParents, group).Parent);
  // A direct tab keeps the icon of the prefab here; the others take the one of their type.
  if (channelType != ChannelTypes::Direct) tab->SetIcon(style.IconKey);
  tab->Title->SetContent(style.Name.Text());
  return tab;
}

// Also sets the icon of the header's badge for direct channels, not just the tab. Markup is
// removed from the name, so that a name cannot close or change the colour tag around it, and an
// empty name falls back to that of the type.
void ChatLog::SetTabLabel(const ChannelTab& tab, std::int32_t channelType, std::string_view name) const {
  const ChannelStyle& style = StyleOf(channelType);
  HeaderIcon2->SetKey(style.IconKey);
  tab.Title->SetContent(FormatText("<color=#{0}>{1}</color>", UiColorUtil::ToHex(style.Colour),
                                   name.empty() ? style.Name.Text() : WithoutMarkup(name)));
}

void ChatLog::ScrollToTab(const ChannelTab& tab) const {
  // A tab that was just created or renamed has no final place before the layout has run.
  Canvas::ForceUpdateCanvases();
  const Ref<RectTransform> view = TabScroll->GetComponent<RectTransform>();
  const auto corners = tab.GetComponent<RectTransform>()->GetWorldCorners();
  // Corner 0 is the bottom left and corner 2 the top right. A negative left or a positive right is
  // the length by which the tab sticks out of the view.
  const float left = view->InverseTransformPoint(corners[0]).X - view->Rect().Min().X;
  const float right = view->InverseTransformPoint(corners[2]).X - view->Rect().Max().X;
  const Vector2 place = TabScroll->Content->AnchoredPosition();
  // A tab that sticks out by 30 on the right moves the row 30 to the left; one with a left of -20
  // moves it 20 to the right. A visible tab moves nothing.
  if (left < 0 || right > 0) TabScroll->Content->SetAnchoredPosition({place.X - (left < 0 ? left : right), place.Y});
}

// Both icons get the key, but only the badge that fits the kind of channel is shown.
void ChatLog::SetHeader(std::string_view iconKey, std::string_view title, bool isDirect) const {
  HeaderIcon->SetKey(iconKey);
  HeaderIcon2->SetKey(iconKey);
  HeaderText->SetContent(title);
  HeaderBadge->SetActive(!isDirect);
  DirectHeaderBadge->SetActive(isDirect);
}

void ChatLog::Update() {
  // Runs once, in the frame in which the countdown reaches 0, and ends the invisibility that
  // Rebuild started.
  if (scrollCountdown > 0 && --scrollCountdown == 0) {
    Content->GetComponent<CanvasGroup>()->Alpha = 1;
    Scroll->SetNormalizedPosition({0, 0});
  }
  // Takes the value from before the step. A countdown of 3 therefore waits one frame, 2 resumes
  // the editing, and 1 fits the height in the frame after that.
  const int resizeStep = std::exchange(resizeCountdown, std::max(resizeCountdown - 1, 0));
  if (resizeStep == 2) {
    TextInput->ActivateInputField();
    // Places the cursor behind the text without selecting it, so that the next key does not
    // replace what was typed.
    TextInput->MoveTextEnd(false);
  } else if (resizeStep == 1) {
    // A text height of 20 gives 56 and is raised to the base height of 60; a height of 70 gives
    // 106.
    SetInputHeight(
        std::max(static_cast<float>(InputBaseHeight), TextInput->TextComponent->PreferredHeight() + InputMargin));
  }
  // Hands over the state of the previous frame and stores the current one for the next.
  TextInput->GetComponent<EnterKeySound>()->PlayOnEnter = std::exchange(wasTyping, TextInput->IsFocused());
  AnswerKeys();
  if (IsOpen() && IsPressedOutside()) Collapse();
  SuppressWheelWhileOpen();
}

void ChatLog::LateUpdate() {
  if (IsOpen() && Input::GetKeyDown(KeyCode::Escape)) Collapse();
}

bool ChatLog::IsPressedOutside() const {
  const Vector3 pointer = Input::MousePosition();
  if (openedIn == Time::FrameCount()) return false;  // a quick tap on a link opens the window in the frame of its press
  // Tests the rectangle of the whole chat object, so a click on the tabs, the header or the input
  // does not count as outside.
  return Input::GetMouseButtonDown(0) &&
         !RectTransformUtility::RectangleContainsScreenPoint(GetComponent<RectTransform>(), {pointer.X, pointer.Y});
}

// Alt with minus hides the text of the preview, and Alt with plus shows it again. The icon and the
// unread badge stay, and FormatLine keeps the hidden text up to date.
void ChatLog::AnswerKeys() {
  if (!IsHeld(KeyCode::LeftAlt, KeyCode::RightAlt)) return;
  if (Input::GetLetterDown(KeyCode::Minus) || Input::GetKeyDown(KeyCode::KeypadMinus)) {
    PreviewText->GetGameObject()->SetActive(false);
  } else if (Input::GetLetterDown(KeyCode::Plus) || Input::GetKeyDown(KeyCode::KeypadPlus)) {
    PreviewText->GetGameObject()->SetActive(true);
  }
}

}  // namespace game
