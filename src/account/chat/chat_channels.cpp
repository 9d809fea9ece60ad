#include <algorithm>

#include "account/chat/chat_commands.h"
#include "account/chat/chat_log.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/items/entity_looks.h"
#include "model/user/block_list.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "services/scene/scene_object_util.h"
#include "ui/menu/menu_scene.h"

namespace game {

namespace {

struct UserNode : Node {
  Has<CurrentUserComponent> User;
};
struct WindowNode : Node {
  Has<ChatLog> Log;
  Has<MenuChatMarker> OfMenu;
};
struct ChannelNode : Node {
  Has<ChannelTypeComponent> Kind;
};
struct HistoryNode : ChannelNode {
  Has<ChannelHistory> History;
};
struct TabNode : HistoryNode {
  Has<ChannelTab> Tab;
};
struct ShownTabNode : TabNode {
  Has<SelectedChannel> Selected;
};

/// Sets the number of unread messages on a channel and, if there is one, on the channel's tab.
void ShowUnread(const HistoryNode& channel, ChatLog& log, int count) {
  channel.History->Unread = count;
  auto* tab = channel.Entity->TryGetComponentOf<ChannelTab>();
  if (!tab) return;
  log.SetUnreadTotal(log.UnreadTotal - tab->UnreadCount + count);
  tab->SetUnread(count);
}

/// Stores the messages of each channel, even without a chat window.
class ChatMessageSystem : public EntityLookup {
 public:
  ChatMessageSystem() {
    On<&ChatMessageSystem::AddHistory>();
    On<&ChatMessageSystem::Receive>();
    On<&ChatMessageSystem::AddOldMessage>();
  }

  void AddHistory(ComponentAddedEvent&, ChannelNode& channel) {
    const auto* known = channel.Entity->TryGetComponentOf<ChannelHistory>();
    if (known && known->ChannelType == channel.Kind->Type) return;
    channel.Entity->RemoveComponentIfPresent<ChannelHistory>();
    channel.Entity->AddComponent(std::make_shared<ChannelHistory>(channel.Kind->Type));
  }

  void Receive(ChatMessageReceived& event, HistoryNode& channel, All<UserNode> user) {
    const auto* blocked = user->Entity->TryGetComponentOf<BlockListComponent>();
    if (!event.IsSystem && blocked && blocked->Ids.Contains(event.SenderId)) return;
    ChatMessageAdded added;
    added.Message = {.SenderName = event.IsSystem ? systemSender.Text() : event.SenderName,
                     .Text = event.Text,
                     .Time = FormatDate(WallClock::Local(), "HH:mm"),
                     .IsSystem = event.IsSystem,
                     .IsOwn = !event.IsSystem && event.SenderId == user->Entity->Id(),
                     .ChannelType = channel.History->ChannelType,
                     .ChannelId = channel.Entity->Id(),
                     .IconKey = event.IconKey,
                     .SenderId = event.SenderId};
    added.Message.Shorten();
    channel.History->Add(added.Message);
    channel.History->LastHeardAt = Time::RealtimeSinceStartup();
    const bool makesNoTab = event.IsSystem && channel.History->ChannelType == ChannelTypes::Direct;
    if (!added.Message.IsOwn && (!makesNoTab || channel.Entity->HasComponentOf<ChannelTab>()))
      ++channel.History->Unread;  // a room has its own input, so the player can write while the chat is closed
    ScheduleEventOnNode(added, channel);
  }

  void AddOldMessage(ChatHistoryEvent& event, HistoryNode& channel) {
    event.Message.Shorten();
    channel.History->Add(event.Message);
  }

 private:
  const LocalizedKey systemSender{"chat.system"};
};
INSTALL("ChatInstaller.Install", 500, ChatMessageSystem);

/// Adds the tabs of the channels. A direct channel gets its tab with the first message, or when the player opens it.
class ChatChannelSystem : public EntityLookup {
 public:
  struct DirectNode : HistoryNode {
    Has<ChannelMembersComponent> Members;
  };
  struct DirectTabNode : DirectNode {
    Has<ChannelTab> Tab;
  };
  struct PlayerNode : Node {
    Has<NameTextComponent> Name;
  };

  ChatChannelSystem() {
    On<&ChatChannelSystem::AddTab>();
    On<&ChatChannelSystem::AddAllTabs>();
    On<&ChatChannelSystem::AddDirectTab>();
    On<&ChatChannelSystem::AddTabForMessage>();
    On<&ChatChannelSystem::OpenDirectChannel>();
    On<&ChatChannelSystem::OpenTalkWith>();
    On<&ChatChannelSystem::Talk>();
    On<&ChatChannelSystem::Join>();
    On<&ChatChannelSystem::ShowPartner>();
    On<&ChatChannelSystem::RemoveTab>();
    On<&ChatChannelSystem::ForgetTab>();
  }

  void AddTab(ComponentAddedEvent&, HistoryNode& channel, All<WindowNode> window) {
    if (!IsWithoutTab(channel)) return;
    const std::int32_t type = channel.Kind->Type;
    const bool isWaitedFor = window->Log->IsOpen() && NodesOfType<ShownTabNode>().empty();
    if (type != ChannelTypes::Direct)
      CreateChannelTab(channel, *window->Log, type != ChannelTypes::General || isWaitedFor);
  }

  void AddAllTabs(ComponentAddedEvent&, WindowNode& window, All<NodeList<HistoryNode>> channels) {
    const HistoryNode* shown = nullptr;  // the channel that was selected before the battle
    for (HistoryNode& channel : channels) {
      if (channel.Entity->HasComponentOf<SelectedChannel>()) shown = &channel;
    }
    const ChannelHistory* latest = nullptr;
    for (HistoryNode& channel : channels) {
      if (!latest || channel.History->LastHeardAt > latest->LastHeardAt) latest = &*channel.History;
      const int unread = channel.History->Unread;
      const bool select = shown ? shown == &channel : channel.Kind->Type != ChannelTypes::General;
      if (channel.Kind->Type != ChannelTypes::Direct) {
        CreateChannelTab(channel, *window.Log, select);
      } else if (shown == &channel || !channel.History->Messages.empty()) {
        CreateDirectChannel(NodeOfEntity<DirectNode>(*channel.Entity), *window.Log, shown == &channel);
      }
      ShowUnread(channel, *window.Log, unread);  // the player has not read these messages yet
    }
    if (latest && latest->LastHeardAt >= 0 && !latest->Messages.empty())
      window.Log->FormatLine(latest->Messages.back());
  }

  void AddDirectTab(ComponentAddedEvent&, DirectNode& channel, All<WindowNode> window, All<UserNode> user) {
    const auto* wanted = user->Entity->TryGetComponentOf<OpenChannelsComponent>();
    if (wanted && std::ranges::count(wanted->Ids, channel.Entity->Id()) > 0 && IsWithoutTab(channel))
      CreateDirectChannel(channel, *window->Log, true);
  }

  void AddTabForMessage(ChatMessageAdded& event, DirectNode& channel, All<WindowNode> window) {
    if (!event.Message.IsSystem && !channel.Entity->HasComponentOf<ChannelTab>())
      CreateDirectChannel(channel, *window->Log, false);
  }

  void OpenDirectChannel(DirectChannelRequest& request, UserNode& user, All<NodeList<DirectNode>> channels,
                         All<WindowNode> window) {
    for (DirectNode& channel : channels) {
      const IEntity* partner = PartnerOf(channel);
      const auto* name = partner ? partner->TryGetComponentOf<NameTextComponent>() : nullptr;
      if (name && name->Text == request.Name) return ShowTalk(channel, *window->Log);
    }
    DirectChannelLookup lookup;
    lookup.Name = request.Name;
    ScheduleEventOnNode(lookup, user);
  }

  /// Shows an existing talk with the player. A new talk is shown when the server shares its channel.
  void OpenTalkWith(EntryMessageEvent&, Node& partner, All<NodeList<DirectNode>> channels, All<WindowNode> window) {
    for (DirectNode& channel : channels) {
      if (std::ranges::count(channel.Members->Members, partner.Entity->Id()) > 0)
        return ShowTalk(channel, *window->Log);
    }
  }

  void Talk(ChatTalkEvent& command, UserNode& user) {
    DirectChannelRequest request;
    request.Name = command.Text;
    ScheduleEventOnNode(request, user);
  }

  void Join(ChatJoinEvent& command, UserNode&, All<NodeList<TabNode>> tabs) {
    for (TabNode& tab : tabs) {
      if (EqualsIgnoreCase(tab.Tab->TitleText(), command.Text)) return ScheduleEventOfTypeOnNode<ChannelSelected>(tab);
    }
  }

  void ShowPartner(ComponentAddedEvent&, PlayerNode& player, All<NodeList<DirectTabNode>> channels,
                   All<WindowNode> window) {
    for (DirectTabNode& channel : channels) {
      if (PartnerOf(channel) != player.Entity) continue;
      LabelTab(*channel.Tab, *player.Entity, *window->Log);
      if (channel.Entity->HasComponentOf<SelectedChannel>())
        window->Log->SetHeader(channel.Tab->IconKey(), channel.Tab->TitleText(), true);
    }
  }

  void ForgetTab(ChatViewClosed&, TabNode& channel) { channel.Entity->RemoveComponentOf<ChannelTab>(); }

  void RemoveTab(ComponentRemovedEvent&, TabNode& channel, All<NodeList<TabNode>> tabs, All<WindowNode> window) {
    const Ref<ChannelTab> tab(&*channel.Tab);
    if (!tab || !tab->IsActiveAndEnabled()) return;  // the whole window is being destroyed
    window->Log->SetUnreadTotal(window->Log->UnreadTotal - tab->UnreadCount);
    SceneObjectUtil::Discard(tab->GetGameObject());
    tab->GetComponent<EntityBehaviour>()->DetachEntity();  // the channel may return before the object is destroyed
    if (!channel.Entity->HasComponentOf<SelectedChannel>()) return;
    const auto other =
        std::find_if(tabs.begin(), tabs.end(), [&](TabNode& candidate) { return candidate.Entity != channel.Entity; });
    if (other != tabs.end()) return ScheduleEventOfTypeOnNode<ChannelSelected>(*other);
    window->Log->Rebuild(0, {});
    window->Log->PreviewText->SetContent("");
  }

 private:
  /// When the type of a channel changes, a new history replaces the old one, and the tab comes with the new one.
  static bool IsWithoutTab(const HistoryNode& channel) {
    return channel.History->ChannelType == channel.Kind->Type && !channel.Entity->HasComponentOf<ChannelTab>();
  }

  void ShowTalk(DirectNode& channel, const ChatLog& log) {
    if (channel.Entity->HasComponentOf<ChannelTab>()) return ScheduleEventOfTypeOnNode<ChannelSelected>(channel);
    CreateDirectChannel(channel, log, true);
  }

  /// Returns the other player of a direct channel, or null while the server does not share that player.
  static IEntity* PartnerOf(DirectNode& channel) {
    for (EntityId id : channel.Members->Members) {
      if (HasEntity(id) && !GetEntityById(id).HasComponentOf<CurrentUserComponent>()) return &GetEntityById(id);
    }
    return nullptr;
  }

  static void LabelTab(const ChannelTab& tab, const IEntity& partner, const ChatLog& log) {
    const auto* icon = partner.TryGetComponentOf<IconKeyComponent>();
    tab.SetIcon(icon && !icon->Key.empty() ? icon->Key : "friend");
    if (const auto* name = partner.TryGetComponentOf<NameTextComponent>())
      log.SetTabLabel(tab, ChannelTypes::Direct, name->Text);
  }

  Ref<ChannelTab> CreateChannelTab(HistoryNode& channel, const ChatLog& log, bool select) {
    const Ref<ChannelTab> tab = log.CreateTab(channel.Kind->Type);
    tab->Channel = channel.Entity->Share();
    tab->GetComponent<EntityBehaviour>()->AttachEntity(*channel.Entity);
    if (select) ScheduleEventOfTypeOnNode<ChannelSelected>(channel);
    return tab;
  }

  void CreateDirectChannel(DirectNode& channel, const ChatLog& log, bool select) {
    const Ref<ChannelTab> tab = CreateChannelTab(channel, log, false);
    if (const IEntity* partner = PartnerOf(channel)) {
      LabelTab(*tab, *partner, log);
      Debug::Log(FormatText("Direct chat channel with player {0} added", partner->Id()));
    } else {
      Debug::LogWarning(
          FormatText("The other player of the chat channel {0} is not shared yet", channel.Entity->ToText()));
    }
    if (select) ScheduleEventOfTypeOnNode<ChannelSelected>(channel);
  }
};
INSTALL("ChatInstaller.Install", 500, ChatChannelSystem);

struct TalkOpeningEvent : EcsEvent {};

/// Shows the selected channel, and counts unread messages.
class ChatWindowSystem : public EntityLookup {
 public:
  struct MenuNode : Node {
    Has<ScreenStateManager> Menu;
  };
  struct SilencedNode : UserNode {
    Has<SilencedMarker> Silenced;
  };

  ChatWindowSystem() {
    On<&ChatWindowSystem::Listen>();
    On<&ChatWindowSystem::Silence>();
    On<&ChatWindowSystem::EndSilence>();
    On<&ChatWindowSystem::ShowChannel>();
    // Late, after the channel got its tab.
    OnLate<&ChatWindowSystem::ShowMessage>();
    // After `AddOldMessage`, which shortens the message.
    On<&ChatWindowSystem::ShowOldMessage>().After<&ChatMessageSystem::AddOldMessage>();
    On<&ChatWindowSystem::ReadShown>();
    On<&ChatWindowSystem::SelectFirst>();
    On<&ChatWindowSystem::AwaitTalk>();
    On<&ChatWindowSystem::OpenForTalk>();
    On<&ChatWindowSystem::Clear>();
  }

  void Listen(ComponentAddedEvent&, WindowNode& window, All<Optional<SilencedNode>> silenced) {
    window.Log->GetComponentInParent<ScreenStateManager>()->AddListener(Ref<ChatLog>(&*window.Log));
    window.Log->ApplyScreenState();
    window.Log->SetInputAvailable(!silenced);
  }
  void Silence(ComponentAddedEvent&, SilencedNode&, All<WindowNode> window) { window->Log->SetInputAvailable(false); }
  void EndSilence(ComponentRemovedEvent&, SilencedNode&, All<WindowNode> window) {
    window->Log->SetInputAvailable(true);
  }

  void ShowChannel(ChannelSelected&, TabNode& channel, All<NodeList<NodeWith<SelectedChannel>>> before,
                   All<WindowNode> window) {
    for (Node& shown : before) {
      if (auto* tab = shown.Entity->TryGetComponentOf<ChannelTab>()) tab->ShowNormal();
      shown.Entity->RemoveComponentOf<SelectedChannel>();
    }
    channel.Tab->ShowSelected();
    channel.Entity->AddComponentIfAbsent<SelectedChannel>();
    const std::int32_t type = channel.History->ChannelType;
    window->Log->SetHeader(channel.Tab->IconKey(), channel.Tab->TitleText(), type == ChannelTypes::Direct);
    window->Log->Rebuild(type, channel.History->Messages);
    window->Log->ScrollToTab(*channel.Tab);
    ShowUnread(channel, *window->Log, 0);
  }

  void ShowMessage(ChatMessageAdded& event, TabNode& channel, All<WindowNode> window) {
    ChatLog& log = *window->Log;
    const bool isSelected = channel.Entity->HasComponentOf<SelectedChannel>();
    log.FormatLine(event.Message);
    if (isSelected) log.AddLine(event.Message);
    ShowUnread(channel, log, isSelected && log.IsOpen() ? 0 : channel.History->Unread);
  }

  /// Adds an old message, which arrives after its channel and does not count as unread.
  void ShowOldMessage(ChatHistoryEvent& event, ShownTabNode&, All<WindowNode> window) {
    window->Log->AddLine(event.Message);
  }

  void ReadShown(ChatOpened&, All<ShownTabNode> channel, All<WindowNode> window) {
    ShowUnread(*channel, *window->Log, 0);
  }
  /// Selects a channel when the chat opens, so that the player can write.
  void SelectFirst(ChatOpened&, All<NodeList<TabNode>> tabs) {
    if (!tabs.empty() && NodesOfType<ShownTabNode>().empty()) ScheduleEventOfTypeOnNode<ChannelSelected>(tabs[0]);
  }

  /// Opens the chat a moment later, because the same click would close the chat again.
  void AwaitTalk(AnyOf<EntryMessageEvent, ChatLinkEvent>, Node&, All<WindowNode> window) {
    NewEventOfType<TalkOpeningEvent>().AttachNode(*window).ScheduleDelayed(0.05f);
  }
  void OpenForTalk(TalkOpeningEvent&, WindowNode& window, All<MenuNode> menu) {
    // The chat is hidden on the screen with the other players.
    if (window.Log->IsHidden) menu->Menu->ClearHistoryAndGoHome();
    window.Log->Open();
  }

  void Clear(ChatClearEvent&, TabNode& channel, All<WindowNode> window) {
    channel.History->Messages.clear();
    window->Log->Rebuild(channel.History->ChannelType, {});
  }
};
INSTALL("ChatInstaller.Install", 500, ChatWindowSystem);

void BuildChat(MenuScene& scene) { ChatLog::BuildForMenu(*scene.Panels); }
MENU_PART(700, BuildChat);

}  // namespace

}  // namespace game
