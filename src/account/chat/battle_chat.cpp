#include "account/chat/battle_chat.h"

#include "account/chat/chat_panel.h"
#include "account/chat/chat_rows.h"
#include "account/chat/input_contexts.h"
#include "battle/hud/hud_areas.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "platform/machine/input.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "services/boot/engine_access.h"
#include "services/loop/frame_tickers.h"
#include "services/scene/entity_extensions.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/layout/visibility.h"
#include "ui/looks/ui_surface.h"
#include "ui/tooltips/tooltip.h"

namespace game {

REGISTER(ChatChannelType);
REGISTER(ChatSelectionGuard);
REGISTER(ChatLimit);
REGISTER(ChatMutedMarker);
REGISTER(ChatLineEvent);
REGISTER(ChatLogState);
REGISTER(ChatLogMode);
REGISTER(BattleChatPostEvent);
REGISTER(ChatInputOpenMarker);
REGISTER(ChatInputClosedMarker);

void ChatEntityButton::Choose() const { EngineAccess::SendEventToBoundEntity<ChatChannelChosenEvent>(Entity); }
void ChatEntityButton::Update() {
  ControlLook::SetChosen(*this, Entity && Entity->HasComponentOf<ChatChannelSelected>());
}
void ChatEntityButton::Leave() const { EngineAccess::SendEventToBoundEntity<ChatChannelLeftEvent>(Entity); }

float MessageFade::NextOpacity(const BattleChatView& chat) {
  secondsLeft = std::max(secondsLeft - Time::DeltaTime(), 0.0f);
  return chat.Root->ActiveSelf() ? 1 : std::min(secondsLeft, 1.0f);
}

namespace {

using ChatInputOpen = NodeWith<ChatInputOpenMarker>;
using ChatInputClosed = NodeWith<ChatInputClosedMarker>;
using ChannelNode = NodeWith<ChatChannelType>;

struct SelectedNode : ChannelNode {
  Has<ChatChannelSelected> IsSelected;
};
struct ViewNode : Node {
  Has<BattleChatView> View;
  Has<ChatPanel> Panel;
  Has<ChatPromptTexts> Prompts;
};
struct ChatNode : ViewNode {
  Has<ChatStateComponent> States;
};
struct OpenNode : ChatNode {
  Has<ChatInputOpenMarker> IsOpen;
};
struct ClosedNode : ChatNode {
  Has<ChatInputClosedMarker> IsClosed;
};

/// Selects the channel that the player writes to, and fills the `ChatLog` with lines from the server.
class BattleChatSystem : public EntityLookup {
 public:
  using LogNode = NodeWith<ChatLog>;
  using LogStateNode = NodeWith<ChatLogState>;

  BattleChatSystem() {
    On<&BattleChatSystem::AddLine>();
    On<&BattleChatSystem::ClearLog>();
    OnArrival<&BattleChatSystem::RebuildLog>(*this);
    On<&BattleChatSystem::SelectFirst>();
    On<&BattleChatSystem::SelectNew>();
    On<&BattleChatSystem::SelectChosen>();
    On<&BattleChatSystem::SelectBack>();
    On<&BattleChatSystem::AskToOpen>();
  }

  void AddLine(ChatLineEvent& line, HudNodes::Battle&, All<Optional<NodeWith<ChatMutedMarker>>> muted,
               All<LogNode> log) {
    if (muted) return;
    line.Message.Shorten();
    line.IsPreview ? log->Its->FormatLine(line.Message) : log->Its->AddLine(line.Message);
  }
  void ClearLog(ComponentAddedEvent&, NodeWith<ChatLogMode>& state, All<LogNode> log) {
    log->Its->Rebuild(state.Its->Mode, {});
  }
  void RebuildLog(EcsEvent&, LogStateNode& state, All<LogNode> log) {
    for (ChatMessage& line : state.Its->Lines) line.Shorten();
    log->Its->Rebuild(state.Its->Mode, state.Its->Lines);
  }

  void SelectFirst(ComponentAddedEvent&, ViewNode& chat, All<NodeList<ChannelNode>> channels) {
    ApplyChannelMode(chat, 0);
    if (ChannelNode* all = ChannelOfAll(channels, nullptr)) Select(*all, chat);
  }
  /// Selects a new channel of all players if no channel is selected, or if the selected one has a `ChatSelectionGuard`.
  void SelectNew(ComponentAddedEvent&, ChannelNode& channel, All<Optional<SelectedNode>> selected, All<ViewNode> chat) {
    if (channel.Its->Mode != 0 || (selected && !selected->Entity->HasComponentOf<ChatSelectionGuard>())) return;
    Select(channel, *chat);
  }
  /// Selects a channel. Opens the chat again in the next frame, because the click has closed it.
  void SelectChosen(ChatChannelChosenEvent&, ChannelNode& channel, All<ViewNode> chat) {
    Select(channel, *chat);
    NewEventOfType<ChatOpenEvent>().AttachNode(*chat).ScheduleDelayed(0);
  }
  void SelectBack(AnyOf<ChatChannelLeftEvent, ComponentRemovedEvent>, ChannelNode& left,
                  All<NodeList<ChannelNode>> channels, All<ViewNode> chat) {
    if (!left.Entity->HasComponentOf<ChatChannelSelected>()) return;
    if (ChannelNode* all = ChannelOfAll(channels, &left)) Select(*all, *chat);
  }

  void AskToOpen(FrameEvent&, ClosedNode& chat) {
    if (Input->IsActionTriggered(ChatActionKeys::Open)) ScheduleEventOfTypeOnNode<ChatOpenEvent>(chat);
  }

 private:
  static ChannelNode* ChannelOfAll(const NodeList<ChannelNode>& channels, const Node* except) {
    for (ChannelNode& channel : channels) {
      if (channel.Its->Mode == 0 && !(except && channel == *except)) return &channel;
    }
    return nullptr;
  }
  static void Select(const ChannelNode& channel, const ViewNode& chat) {
    for (SelectedNode& previous : NodesOfType<SelectedNode>()) {
      previous.Entity->RemoveComponentIfPresent<ChatInputFocused>();
      previous.Entity->RemoveComponentOf<ChatChannelSelected>();
    }
    channel.Entity->AddComponentOf<ChatChannelSelected>();
    ApplyChannelMode(chat, channel.Its->Mode);
    channel.Entity->AddComponentIfAbsent<ChatInputFocused>();
  }
  static void ApplyChannelMode(const ViewNode& chat, std::uint8_t mode) {
    const ChatPanel& panel = *chat.Panel;
    const bool isGroup = mode == 1 || mode == 2;
    const Color colour = !isGroup ? panel.TextColor() : mode == 1 ? panel.ColorA : panel.ColorB;
    panel.NameText->SetContent(FormatText("[{0}]", (isGroup ? chat.Prompts->Group : chat.Prompts->All).Text()));
    panel.SetNameColor({colour.R, colour.G, colour.B, panel.NameColor().A});
    panel.SetTint(panel.NameColor());
    panel.SetFadedColor(colour);
    panel.SetCompact(isGroup);
  }

  static inline Injected<IInputService> Input;
};
INSTALL("HudInstaller.RegisterSystems", 500, BattleChatSystem);

class ChatInputToggleSystem : public EntityLookup {
 public:
  using DialogNode = NodeWith<DialogOpenMarker>;
  struct InterruptedNode : ClosedNode {
    Has<ChatInterruptedMarker> WasTyping;
  };

  ChatInputToggleSystem() {
    On<&ChatInputToggleSystem::StartClosed>();
    On<&ChatInputToggleSystem::Open>();
    On<&ChatInputToggleSystem::OpenOnAction>();
    On<&ChatInputToggleSystem::CloseOnEnter>();
    // Late, so that the same key press does not also ask to leave the battle.
    OnLate<&ChatInputToggleSystem::CloseOnAction>();
    On<&ChatInputToggleSystem::CloseOnClick>();
    On<&ChatInputToggleSystem::CloseOnFocus>();
    On<&ChatInputToggleSystem::OpenWithFocus>().After<&ChatInputToggleSystem::CloseOnFocus>();
    On<&ChatInputToggleSystem::CloseForDialog>();
  }

  void StartClosed(ComponentAddedEvent&, ViewNode& chat) {
    auto& states = chat.Entity->AddComponentOf<ChatStateComponent>();
    states.Machine.AddState<ChatInputOpen>();
    states.Machine.AddState<ChatInputClosed>();
    Close(NodeOfEntity<ChatNode>(*chat.Entity));
  }

  void Open(ChatOpenEvent&, ClosedNode& chat) {
    chat.View->Root->SetActive(true);
    chat.View->Field->ActivateInputField();
    chat.View->Field->MoveTextEnd(false);  // the player may have begun a text earlier
    chat.States->Machine.ChangeState<ChatInputOpen>();
  }
  void OpenOnAction(FrameEvent&, ClosedNode& chat) {
    if (Input->IsActionTriggered(InputActionNames::ChatInput)) ScheduleEventOfTypeOnNode<ChatOpenEvent>(chat);
  }

  void CloseOnEnter(FrameEvent&, OpenNode& chat, All<HudNodes::Battle> battle, All<Optional<SelectedNode>> channel) {
    if (!Input->IsKeyDown(KeyCode::Return) && !Input->IsKeyDown(KeyCode::KeypadEnter)) return;
    BattleChatPostEvent post;
    post.Text = Trim(chat.View->InputText());
    if (!post.Text.empty()) ScheduleEvent(post, channel ? *channel->Entity : *battle->Entity);
    chat.View->Field->SetText("");
    Close(chat);
  }
  void CloseOnAction(FrameEvent&, OpenNode& chat) {
    if (Input->IsActionTriggered(ChatActionKeys::Close)) Close(chat);
  }
  void CloseOnClick(ComponentRemovedEvent&, NodeWith<ChatPointerDownMarker>&, Self<OpenNode> chat) { Close(*chat); }
  void CloseOnFocus(ApplicationFocusEvent&, OpenNode& chat) {
    Close(chat);
    chat.Entity->AddComponentIfAbsent<ChatInterruptedMarker>();
  }
  /// Opens the chat in the next frame, because another handler of this event gives the keys to the vehicle.
  void OpenWithFocus(ApplicationFocusEvent& event, InterruptedNode& chat, All<Optional<DialogNode>> dialog) {
    if (!event.HasFocus) return;
    chat.Entity->RemoveComponentOf<ChatInterruptedMarker>();
    if (!dialog) NewEventOfType<ChatOpenEvent>().AttachNode(chat).ScheduleDelayed(0);
  }
  void CloseForDialog(ComponentAddedEvent&, DialogNode&, All<OpenNode> chat) { Close(*chat); }

 private:
  static void Close(const ChatNode& chat) {
    chat.View->Root->SetActive(false);
    chat.States->Machine.ChangeState<ChatInputClosed>();
  }

  static inline Injected<IInputService> Input;
};
INSTALL("HudInstaller.RegisterSystems", 500, ChatInputToggleSystem);

class ChatFocusSystem : public EntityLookup {
 public:
  using LimitNode = NodeWith<ChatLimit>;

  ChatFocusSystem() {
    On<&ChatFocusSystem::AnswerFocus>();
    On<&ChatFocusSystem::BlockPointer>();
    On<&ChatFocusSystem::HandOverText>();
    OnArrival<&ChatFocusSystem::LimitChat>(*this);
  }

  void AnswerFocus(ChatFocusQuery& query, All<ViewNode> chat) {
    if (chat->View->GetInputField()->IsFocused()) query.IsFocused = true;
  }
  void BlockPointer(PointerBlockQuery& query, All<OpenNode>) {
    if (EventDispatch::ScheduleNew<ChatFocusQuery>().IsFocused) query.Blocked = true;
  }
  void HandOverText(FrameEvent&, OpenNode& chat) {
    if (chat.View->GetInputField()->IsFocused()) chat.Panel->Caption = chat.View->InputText();
  }
  void LimitChat(EcsEvent&, LimitNode& limit, All<ViewNode> chat) {
    chat->View->Field->CharacterLimit = limit.Its->Characters;
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, ChatFocusSystem);

/// Adds a button for each channel. A click on the button selects the channel.
class ChatComponentAttachSystem : public EntityLookup {
 public:
  using ButtonsNode = NodeWith<ChatChannelButtons>;

  ChatComponentAttachSystem() {
    OnArrival<&ChatComponentAttachSystem::AttachButton>(*this);
    On<&ChatComponentAttachSystem::DetachButton>();
  }

  void AttachButton(EcsEvent&, ChannelNode& channel, All<ButtonsNode> buttons) { Attach(channel, *buttons); }
  void DetachButton(ComponentRemovedEvent&, ChannelNode&, Self<NodeWith<ChatEntityButton>> button) {
    const Ref<ChatEntityButton> shown = &*button->Its;
    if (!shown) return;  // the button was destroyed with the battle
    shown->Detach();
    Object::Destroy(shown->GetGameObject());
  }

 private:
  static void Attach(const ChannelNode& channel, const ButtonsNode& buttons) {
    auto button = Object::Instantiate(buttons.Its->Prefab, buttons.Its->GetTransform());
    auto view = button->GetComponent<ChatButtonView>();
    view->Label = {channel.Its->Mode == 0 ? "hudChatAll" : "hudChatGroup"};
    view->ApplyLabel();
    channel.Its->Mode == 0 ? view->ShowFirstSprite() : view->ShowSecondSprite();
    button->Attach(*channel.Entity);
    channel.Entity->RemoveComponentIfPresent<ChatEntityButton>();
    EntityExtensions::AddTo(button, *channel.Entity);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, ChatComponentAttachSystem);

Ref<ChatEntityButton> ChannelButtonPrefab() {
  return GameObject::Prefab("ChatChannelButton",
                            [](GameObject& object) {
                              auto view = object.AddComponent<ChatButtonView>();
                              constexpr float iconSize = 20, textLeft = Gap::Small + iconSize;
                              UiSurface::Control(object);
                              view->Icon = Ui::Icon(object, "Icon");
                              Ui::Place(*view->Icon->GetGameObject(), {0, 0.5f}, {Gap::Small + iconSize / 2, 0},
                                        {iconSize, iconSize});
                              view->FirstSprite = "chat";
                              view->SecondSprite = "ally";
                              view->TextElement = Ui::Heading(object, "Label");
                              view->TextElement->SetAlignment(TextAnchor::MiddleCenter);
                              Ui::Inset(*view->TextElement->GetGameObject(), textLeft, 0);
                              object.AddComponent<LayoutElement>()->SetPreferredWidth(96 + textLeft);
                              object.AddComponent<Button>()->OnClick.Wire(object.AddComponent<ChatEntityButton>(),
                                                                          &ChatEntityButton::Choose);
                              ControlLook::AddTo(object, {view->TextElement})->IsTab = true;
                            })
      ->GetComponent<ChatEntityButton>();
}

/// Places an object above its parent, with the width of the parent.
void PlaceAbove(GameObject& object, float distance, float height) {
  Ui::Span(object, {0, 1}, {1, 1});
  const Ref<RectTransform> place = object.GetComponent<RectTransform>();
  place->SetOffsetMin({0, distance});
  place->SetOffsetMax({0, distance + height});
}

void BuildInput(GameObject& input, BattleChatView& view, ChatPanel& panel) {
  constexpr float textLeft = 72;  // leaves space for the channel's name in each language
  UiArea().CutBottom(40).Place(input);
  input.AddComponent<MarkerBarrier>();
  Ui::Picture(input, "Surface")->SetColor(UiSurface::Ground);
  UiSurface::Frame(input, UiSurface::Line);
  panel.Background = Ui::Picture(input, "Side");  // in the channel's colour
  HudPrefabs::Place(*panel.Background->GetGameObject(), {0, 0}, {0, 0}, {4, 40});
  panel.WideRect = Ui::Child(input, "Field", [&](GameObject& field) {
                     HudPrefabs::Place(field, {1, 0.5f}, {0, 0}, {});
                     // Invisible, but makes the whole field clickable.
                     field.AddComponent<Image>()->SetColor(Color::Clear);
                     view.Field = field.AddComponent<InputField>();
                     // With explicit navigation, the arrow keys do not move the focus to another control.
                     view.Field->SetNavigation({.Mode = NavigationMode::Explicit});
                     const Ref<GameObject> line = Ui::Child(field, "Line");  // shows the end of a long text
                     Ui::Inset(*line, textLeft, Gap::Small);
                     line->AddComponent<Mask>();
                     view.Field->TextComponent = Ui::Label(*line, "Text");
                     view.Field->TextComponent->SetRichText(false);
                     panel.TintObject = view.Field->TextComponent->GetGameObject();
                   })->GetComponent<RectTransform>();
  panel.NameText = Ui::Label(input, "Channel");
  HudPrefabs::Place(*panel.NameText->GetGameObject(), {0, 0.5f}, {Gap::Inside, 0}, {0, 40});
  panel.SetCompact(false);
  Ui::Row(input, "Channels", [](GameObject& row) {
    PlaceAbove(row, 0, 40);
    row.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
    row.AddComponent<MarkerBarrier>();
    row.AddComponent<ChatChannelButtons>()->Prefab = ChannelButtonPrefab();
  });
}

/// Shows the latest message of the menu's channels, and fades it out like the messages of the battle.
class QuietHistory : public Behaviour {
 public:
  using Requires = Needs<CanvasGroup>;
  Ref<ChatLog> Log;
  FIELDS(Behaviour, Log)

  void Update() override {
    const Text& message = *Log->PreviewText;
    if (std::exchange(messages, message.WriteCount()) != message.WriteCount()) fade.Restart();
    const float opacity = fade.NextOpacity(*GetComponentInParent<BattleChatView>());
    const Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
    group->Alpha = Log->IsOpen() ? 1 : message.Content().empty() ? 0 : opacity;
    group->BlocksRaycasts = group->Alpha > 0;
  }

 private:
  MessageFade fade;
  int messages = 0;  // number of messages so far
};

void BuildChat(GameObject& screen) {
  Ui::Child(screen, "Chat", [](GameObject& chat) {
    HudAreas().Chat.Place(chat);
    auto panel = chat.AddComponent<ChatPanel>();
    auto view = chat.AddComponent<BattleChatView>();
    auto prompts = chat.AddComponent<ChatPromptTexts>();
    prompts->Group = {"hudChatGroup"};
    prompts->All = {"hudChatAll"};
    Ui::Add<QuietHistory>(chat, "OtherChannels", [](QuietHistory& quiet) {
      quiet.Log = ChatLog::Build(
          *Ui::Child(*quiet.GetGameObject(), "History", [](GameObject& history) { PlaceAbove(history, 40, 200); }));
      GameObject& line = *quiet.Log->CollapsedOnlyObject;
      HudPrefabs::MakeBox(line)->RaycastTarget = true;
      line.AddComponent<TooltipSource>()->Key = {"chat.open"};
      // The message needs the whole width, so the number of unread messages is only shown in the menu.
      UiVisibility::SetShown(*quiet.Log->BadgeText, false);
      const auto message = WidgetTree::RectOf(quiet.Log->PreviewText->GetTransform()->Parent());
      message->SetOffsetMax({0, 0});
    });
    BuildChatLog(chat);
    view->Root = Ui::Hidden(chat, "Input", [&](GameObject& input) { BuildInput(input, *view, *panel); });
    Ui::OwnEntity(chat);
  });
}
const bool isPart = HudCanvases::OnScreen(&BuildChat, 70);

}  // namespace
}  // namespace game
