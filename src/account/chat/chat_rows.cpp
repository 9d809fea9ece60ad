/*
 * Turns battle chat messages into rows and fits a window to the latest of them. Route sends a
 * message on as a smaller event, and the handlers of those events add a row, either with the
 * sender's name or plain. Each new row is announced twice: an event on its entity leads to the new
 * layout, and a message to the log's object restarts the fade. The systems find the log by the
 * components that BuildChatLog puts beside the ChatPanel, and they rely on its order of children:
 * a spacer, the rows from old to new, a spacer.
 */
#include "account/chat/chat_rows.h"

#include <algorithm>

#include "account/chat/battle_chat.h"
#include "account/chat/chat_panel.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/markers/edge_marker.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/user/block_list.h"
#include "model/user/current_user.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/maskable_graphic.h"
#include "platform/ui/scroll_rect.h"
#include "platform/ui/scrollbar.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_tree.h"

namespace game {

REGISTER(BattleChatMessageEvent);
REGISTER(ChatRelationComponent);

namespace {

// Children of the content that are not rows: 52 children mean 50 rows, and an empty log has 2.
constexpr int Spacers = 2;

struct LogNode : Node {
  Has<ChatLogHolder> Holder;
  Has<ChatLogPalette> Palette;
  Has<ChatPanel> Panel;
};

/// Turns the chat messages of a battle into rows.
class BattleChatLogSystem : public EntityLookup {
 public:
  using SenderNode = NodeWith<NameComponent>;
  using PlayerNode = NodeWith<LocalPlayerComponent>;
  struct PersonNode : SenderNode {
    Has<PlayerGroupComponent> Person;  // its key is the id of the player's entity in the menu
  };
  struct UserNode : Node {
    Has<CurrentUserComponent> IsUser;
    Has<BlockListComponent> Blocked;
  };
  // The order must match the numbers in ChatRelationComponent, since RelationOf casts the stored
  // byte straight to this type.
  enum class Relation : std::uint8_t { Neutral, OtherSide, OwnSide };

  BattleChatLogSystem() {
    On<&BattleChatLogSystem::Route>();
    On<&BattleChatLogSystem::AddSystemRow>();
    On<&BattleChatLogSystem::PassOn>();
    On<&BattleChatLogSystem::AddDeliveredRow>();
    On<&BattleChatLogSystem::AddPlayerRow>();
  }

  void Route(BattleChatMessageEvent& message, HudNodes::Battle& battle, All<Optional<UserNode>> user,
             All<NodeList<PersonNode>> people, All<Optional<PlayerNode>> player) {
    // Done before the branches, so that each event below copies the short text.
    message.Text = ChatMessage::ShortenedText(message.Text);
    if (message.IsSystem) return ScheduleEvent(Carrying<ChatSystemMessageEvent>(message.Text), *battle.Entity);
    // System messages have left by now, so a block list cannot hide them. Without a matching user
    // nothing is blocked.
    if (user && IsBlocked(message.Sender, people, *user)) return;
    // A message with an addressee goes on only if that is the local player. Otherwise it ends here
    // without a row, as it also does for somebody who only watches.
    if (message.Addressee == 0) {
      auto words = Carrying<ChatPlayerMessageEvent>(message.Text);
      words.Sender = message.Sender;
      words.IsGroup = message.IsGroup;
      ScheduleEventOnNode(words, battle);
    } else if (player && message.Addressee == player->Entity->Id()) {
      auto delivered = Carrying<ChatDeliveredEvent>(message.Text);
      delivered.Sender = message.Sender;
      // Attached to both nodes because AddDeliveredRow takes the battle and the player.
      NewEvent(delivered).AttachNode(battle).AttachNode(*player).Schedule();
    }
  }

  void AddSystemRow(ChatSystemMessageEvent& message, HudNodes::Battle&, All<LogNode> log) {
    AddPlainRow(*log, message.Text);
  }
  void AddDeliveredRow(ChatDeliveredEvent& message, HudNodes::Battle&, PlayerNode&, All<LogNode> log) {
    // A message to this player still gets a plain row when its sender has no entity, while PassOn
    // drops one to all players. IsGroup stays false on this path, so the text gets the normal
    // message colour.
    if (!HasEntity(message.Sender)) return AddPlainRow(*log, message.Text);
    ScheduleEvent(Carrying<ChatRowEvent>(message.Text), GetEntityById(message.Sender));
  }
  void PassOn(ChatPlayerMessageEvent& message, HudNodes::Battle&) {
    if (!HasEntity(message.Sender)) return;  // the sender has left the battle
    auto row = Carrying<ChatRowEvent>(message.Text);
    row.IsGroup = message.IsGroup;
    ScheduleEvent(row, GetEntityById(message.Sender));
  }
  void AddPlayerRow(ChatRowEvent& row, SenderNode& sender, All<Optional<PlayerNode>> player, All<LogNode> log) {
    AddRow(*log, sender, row.Text, row.IsGroup, RelationOf(*sender.Entity, player ? player->Entity : nullptr));
  }

 private:
  // The sender's id belongs to the battle but the block list holds ids from the menu, so the
  // person with the battle id is looked up first and the key of its group is compared. A sender
  // who is not among the people counts as not blocked.
  static bool IsBlocked(EntityId sender, const NodeList<PersonNode>& people, const UserNode& user) {
    return std::any_of(people.begin(), people.end(), [&](const PersonNode& person) {
      return person.Entity->Id() == sender && user.Blocked->Ids.Contains(person.Person->Key);
    });
  }
  template <class E>
  static E Carrying(const std::string& text) {
    E event;
    event.Text = text;
    return event;
  }

  static Relation RelationOf(const IEntity& sender, const IEntity* player) {
    // Comes first, so that a stored relation also counts when there is no local player.
    if (auto* stored = sender.TryGetComponentOf<ChatRelationComponent>()) return Relation{stored->Relation};
    if (!player) return Relation::Neutral;  // the user only watches the battle
    const auto teamOf = [](const IEntity& entity) {
      const auto* team = entity.TryGetComponentOf<TeamComponent>();
      return team ? team->Team : 0;
    };
    // Team 0 stands for no team, so two players without one are not mates: 0 and 0 give OtherSide,
    // 2 and 2 give OwnSide. The player's own messages are OwnSide even without a team.
    const bool isMate = teamOf(sender) != 0 && teamOf(sender) == teamOf(*player);
    return isMate || sender == *player ? Relation::OwnSide : Relation::OtherSide;
  }

  // A group message differs only in its message colour, and only for the two sides; from a neutral
  // sender it looks like a message to all.
  static std::pair<Color, Color> NameAndMessageColour(const ChatLogPalette& palette, Relation relation, bool isGroup) {
    if (relation == Relation::OtherSide)
      return {palette.EnemyName, isGroup ? palette.EnemyGroupMessage : palette.Message};
    if (relation == Relation::OwnSide) return {palette.OwnName, isGroup ? palette.OwnGroupMessage : palette.Message};
    return {palette.NeutralName, palette.Message};
  }

  // Keeps the log at 50 rows at most. When it is full, child 1 goes, the oldest row, because child
  // 0 is the upper spacer. It is destroyed immediately, since a delayed removal would leave it in
  // the child counts for the rest of the frame. The new row lands after the lower spacer and stays
  // there until Relayout moves the spacer.
  static Ref<EntityBehaviour> NewRow(const ChatLogHolder& holder) {
    const Ref<RectTransform>& rows = holder.Content;
    const bool isFull = rows->ChildCount() - Spacers == static_cast<int>(ChatLog::MaxLines);
    if (isFull) Object::DestroyImmediate(rows->GetChild(1)->GetGameObject());
    return Object::Instantiate(holder.RowPrefab, rows);
  }
  void AddRow(const LogNode& log, const SenderNode& sender, std::string_view text, bool isGroup, Relation relation) {
    const Ref<EntityBehaviour> row = NewRow(*log.Holder);
    const ChatTextBox& box = *row->GetComponent<ChatTextBox>();
    const auto [nameColour, messageColour] = NameAndMessageColour(*log.Palette, relation, isGroup);
    box.SetText(sender.Its->Name + ": ");
    box.SetNameColor(nameColour);
    box.SetMessage(text);
    box.SetMessageColor(messageColour);
    row->Entity->JoinGroup<ChatSenderGroupComponent>(*sender.Entity);
    Announce(log, *row);
  }
  void AddPlainRow(const LogNode& log, std::string_view text) {
    const Ref<EntityBehaviour> row = NewRow(*log.Holder);
    const ChatTextBox& box = *row->GetComponent<ChatTextBox>();
    box.SetText("");
    box.SetMessage(text);
    box.SetMessageColor(log.Panel->TextColor());
    // Brings the lower edge of the rows back to its anchor, so that a plain line shows even if the
    // player has scrolled up. AddRow leaves the scroll position alone.
    log.Holder->Content->SetOffsetMin({0, 0});
    Announce(log, *row);
  }
  void Announce(const LogNode& log, const EntityBehaviour& row) {
    ScheduleEventOfType<ChatRowAddedEvent>(*row.Entity);
    // Reaches FadingChatRows, which sits on the same object as the palette. Optional means that a
    // missing receiver is no error.
    log.Palette->Send(ChatRowAdded{}, Receiver::Optional);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, BattleChatLogSystem);

/// Shows more rows while the player is typing.
class BattleChatLayoutSystem : public EntityLookup {
 public:
  struct OpenNode : LogNode {
    Has<ChatInputOpenMarker> IsOpen;
  };
  struct ClosedNode : LogNode {
    Has<ChatInputClosedMarker> IsClosed;
  };

  BattleChatLayoutSystem() {
    On<&BattleChatLayoutSystem::Widen>();
    On<&BattleChatLayoutSystem::Narrow>();
    On<&BattleChatLayoutSystem::MakeRoom>();
  }

  void Widen(ComponentAddedEvent&, OpenNode& log) { Relayout(log, true); }
  void Narrow(ComponentAddedEvent&, ClosedNode& log) {
    // Undoes any scrolling before the rebuild, so that the closed chat shows its latest rows.
    log.Holder->Content->SetOffsetMin({0, 0});
    Relayout(log, false);
  }
  void MakeRoom(ChatRowAddedEvent&, Node&, All<LogNode> log) {
    // The event comes from the row's entity, which does not tell whether the chat is open, so the
    // log's entity is asked.
    Relayout(*log, log->Entity->HasComponentOf<ChatInputOpenMarker>());
  }

 private:
  // Gives the window the summed height of its latest rows, up to CountA of them while the chat is
  // open and CountB otherwise, but no more than the panel has room for.
  static void Relayout(const LogNode& log, bool isOpen) {
    const Ref<RectTransform>& content = log.Holder->Content;
    // A new row lies after the lower spacer. Until the spacer is last again, the indices in the
    // loop below would point at the wrong children.
    log.Holder->LastSpacer->SetAsLastSibling();
    // The loop reads the heights of the rows, and a new row gets its height only from a layout
    // pass; the regular one would come too late.
    LayoutRebuilder::ForceRebuildLayoutImmediate(content);
    const int rows = content->ChildCount() - Spacers;
    // With only the spacers left there is nothing to measure, so window and marker stay as they
    // are.
    if (rows == 0) return;
    const int visible = isOpen ? log.Panel->CountA : log.Panel->CountB;
    float height = 0;
    // Rows are the children 1 to rows, so this climbs from the newest: with 5 rows and 3 visible
    // it adds up children 5, 4 and 3. If there are fewer rows than may be visible, min stops the
    // loop before the upper spacer.
    for (int i = 0; i < std::min(rows, visible); ++i)
      height += content->GetChild(rows - i)->GetComponent<RectTransform>()->SizeDelta().Y;
    const Ref<RectTransform>& window = log.Holder->Window;
    // The space from the window's lower edge to the top of the panel. A panel 300 high whose
    // window starts at 90 leaves 210, so rows with a height of 240 get a window of 210.
    const float room = log.Panel->GetComponent<RectTransform>()->Rect().Height - window->OffsetMin().Y;
    window->SetSizeWithCurrentAnchors(RectTransform::Axis::Vertical, std::min(height, room));
    log.Panel->SetScroll(height);
    UpdateMarker(*log.Panel, isOpen, rows, visible);
  }
  static void UpdateMarker(const ChatPanel& panel, bool isOpen, int rows, int visible) {
    panel.SetMarkerVisible(isOpen && (visible < rows || panel.ScrollY() >= 0));
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, BattleChatLayoutSystem);

/// Shows the rows for some seconds after a message, and while the player is typing.
class FadingChatRows : public Behaviour, public Receives<ChatRowAdded> {
 public:
  Ref<CanvasGroup> Rows;
  FIELDS(Behaviour, Rows)

  void On(const ChatRowAdded&) override { fade.Restart(); }
  void Update() override {
    // Needs a BattleChatView on the same object.
    Rows->Alpha = fade.NextOpacity(*GetComponent<BattleChatView>());
    // Rows that have faded out must not catch the mouse, or clicks would not reach what lies
    // behind them.
    Rows->BlocksRaycasts = Rows->Alpha > 0;
  }

 private:
  MessageFade fade;
};

/// Shows with a handle which part of the rows is visible.
class RowsPosition : public Behaviour {
 public:
  Ref<ScrollRect> Rows;
  Ref<RectTransform> Handle;  // as long as its parent while all rows are visible
  FIELDS(Behaviour, Rows, Handle)

  void LateUpdate() override {
    const float all = Rows->Content->Rect().Height;
    // Content without height would mean a division by 0, so it counts as wholly visible.
    const float part = all > 0 ? std::min(Rows->Viewport->Rect().Height / all, 1.0f) : 1;
    // The free track below the handle. A viewport of 72 and content of 240 give a part of 0.3: the
    // handle covers 0 to 0.3 at the bottom and 0.7 to 1 at the top. The clamp keeps it on the
    // track when scrolling overshoots an end.
    const float below = part < 1 ? std::clamp(Rows->VerticalNormalizedPosition(), 0.0f, 1.0f) * (1 - part) : 0;
    Handle->SetAnchorMin({0, below});
    Handle->SetAnchorMax({1, below + part});
  }
};

void BuildMarker(GameObject& marker, const Ref<ScrollRect>& rows) {
  constexpr float width = 4;
  // Both anchors lie on the right edge, and the left offset then reaches 4 units inwards.
  Ui::Span(marker, {1, 0}, {1, 1});
  marker.GetComponent<RectTransform>()->SetOffsetMin({-width, 0});
  marker.GetComponent<RectTransform>()->SetOffsetMax({0, 0});
  Ui::Picture(marker, "Track")->SetColor(UiSurface::Line);
  // Made after the track, so that it is drawn on top of it.
  const Ref<Image> handle = Ui::Picture(marker, "Handle");
  handle->SetColor(UiSurface::QuietText);
  const Ref<RowsPosition> position = marker.AddComponent<RowsPosition>();
  position->Rows = rows;
  position->Handle = handle->GetComponent<RectTransform>();
}

Ref<EntityBehaviour> ChatRowPrefab() {
  return GameObject::Prefab("BattleChatRow",
                            [](GameObject& row) {
                              auto line = row.AddComponent<HorizontalLayoutGroup>();
                              line->SetChildForceExpandWidth(false);
                              line->SetPadding({16, 8, 0, 0});
                              row.AddComponent<LayoutElement>()->SetMinHeight(24);
                              auto box = row.AddComponent<ChatTextBox>();
                              box->Text = Ui::Label(row, "Name");
                              // ChatTextBox::SetText writes the width of the name into this
                              // element, so the name's object must have one.
                              box->Text->GetGameObject()->AddComponent<LayoutElement>();
                              box->Message = Ui::Label(row, "Message");
                              box->Message->SetBreaksWords(true);
                              for (const auto& text : {box->Text, box->Message}) {
                                text->SetRichText(false);  // messages of players can contain markup
                                text->SetAlignment(TextAnchor::UpperLeft);
                              }
                              Ui::OwnEntity(row);
                            })
      ->GetComponent<EntityBehaviour>();
}

}  // namespace

// Needs a ChatPanel on the object already, and fills in its scroll bar, content and marker along
// with the new holder.
void BuildChatLog(GameObject& chat) {
  auto panel = chat.GetComponent<ChatPanel>();
  auto holder = chat.AddComponent<ChatLogHolder>();
  chat.AddComponent<ChatLogPalette>();
  holder->RowPrefab = ChatRowPrefab();
  UiArea rest;
  rest.CutBottom(40);              // the input
  rest.CutBottom(40, Gap::Small);  // the buttons of the channels
  Ui::Child(chat, "Window", [&](GameObject& window) {
    holder->Window = Ui::Fill(window);
    holder->Window->SetPivot({0.5f, 0});  // so that the window grows upwards
    // The window starts with no height; Relayout gives it one when rows arrive.
    rest.CutBottom(0).Place(window);
    HudPrefabs::MakePanel(window)->RaycastTarget = true;  // so that the mouse wheel scrolls the rows
    chat.AddComponent<FadingChatRows>()->Rows = window.AddComponent<CanvasGroup>();
    window.AddComponent<Mask>();
    panel->ScrollBar = window.AddComponent<Scrollbar>();
    Ui::Child(window, "Rows", [&](GameObject& rows) {
      rows.AddComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
      panel->Content = holder->Content = rows.GetComponent<RectTransform>();
      holder->Content->SetAnchorMax({1, 0});
      // With the pivot at the bottom, new rows push the older ones up while the newest stays at
      // the lower edge.
      holder->Content->SetPivot({0.5f, 0});
      rows.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
      // The order counts: NewRow takes child 1 for the oldest row, and Relayout expects a spacer
      // at each end.
      Ui::Child(rows, "Above");
      holder->LastSpacer = Ui::Child(rows, "Below")->GetTransform();
    });
    const Ref<ScrollRect> scroll = window.AddComponent<ScrollRect>();
    scroll->Horizontal = false;
    scroll->ScrollSensitivity = 24;  // height of a row
    scroll->Viewport = holder->Window;
    scroll->Content = holder->Content;
    panel->Marker = Ui::Hidden(window, "More", [&](GameObject& marker) { BuildMarker(marker, scroll); });
  });
}

}  // namespace game
