/*
 * Takes text for the chat from the input line, from requests and from links. `ChatInputSystem`
 * looks after the line itself: it sends, shortens, empties, focuses and locks the field, and it
 * posts the cleaned text to the shown channel. `ChatSendHandler` packs requests and text links
 * into a `ChatTextInput` for the channel and the user, then `RunOrPost` either schedules a command
 * or posts the text. Clicked links in chat lines take a shorter path that never posts.
 */
#include "account/chat/chat_input.h"

#include "account/chat/chat_commands.h"
#include "account/chat/chat_log.h"
#include "account/notices/timed_popups.h"
#include "framework/system.h"
#include "model/user/block_list.h"
#include "model/user/current_user.h"
#include "platform/core/pattern.h"
#include "platform/machine/input.h"
#include "platform/ui/event_system.h"
#include "platform/ui/text.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/screen_requests.h"
#include "ui/text_input/input_field_adapter.h"
#include "ui/text_input/text_focus.h"
#include "ui/text_input/text_input_events.h"

namespace game {

namespace {

struct ShownChannelNode : Node {
  Has<SelectedChannel> Selected;
};
struct UserNode : Node {
  Has<CurrentUserComponent> User;
};
struct SilencedNode : UserNode {
  Has<SilencedMarker> Silenced;
};

void Post(std::string_view text, const Node& channel) {
  ChatPost post;
  post.Text = text;
  EngineAccess::SendEvent(post, *channel.Entity);
}

class ChatInputSystem : public EntityLookup {
 public:
  struct InputNode : Node {
    Has<ChatInputView> View;
  };

  ChatInputSystem() {
    On<&ChatInputSystem::SendOnReturn>();
    On<&ChatInputSystem::SendOnClick>();
    On<&ChatInputSystem::LimitLength>();
    On<&ChatInputSystem::Reset>();
    On<&ChatInputSystem::Refocus>();
    On<&ChatInputSystem::BlockSingleKeys>();
    On<&ChatInputSystem::Prepare>();
    On<&ChatInputSystem::Silence>();
    On<&ChatInputSystem::EndSilence>();
  }

  void SendOnReturn(FrameEvent&, InputNode& input, All<ShownChannelNode> channel) {
    if (!input.View->IsSelected()) return;
    if (Input::GetKeyDown(KeyCode::Return) || Input::GetKeyDown(KeyCode::KeypadEnter))
      Send(*input.View->Input, *channel);
  }
  void SendOnClick(ChatInputSendEvent&, InputNode& input, All<ShownChannelNode> channel) {
    Send(*input.View->Input, *channel);
  }

  // With the default limit of 200, a text of 205 keeps its first 200, and one of exactly 200 is
  // left alone.
  void LimitLength(InputTextChangedEvent&, InputNode& input) {
    InputField& field = *input.View->Input;
    if (TextLength(field.Text()) > input.View->MaxLength)
      field.SetText(TextCut(field.Text(), 0, input.View->MaxLength));
  }

  void Reset(ChannelSelected&, Node&, All<InputNode> input) {
    // `Clear` also activates the field, so it is used only if the player is already typing here.
    // Otherwise a change of channel would pull the keys into the line.
    input->View->IsSelected() ? Clear(*input->View->Input) : input->View->Input->SetText("");
  }
  /// Leaves the keys to the chat window that opens, unless the window has no input.
  void Refocus(ChatOpened&, All<InputNode> input) {
    if (!TextFocus::IsEditingText()) input->View->Input->ActivateInputField();
    // Set even if another field keeps the focus. `LateUpdate` of the view does the move and resets
    // the flag.
    input->View->WantsCaretAtEnd = true;
  }
  // `|=` keeps a block that another handler of the same query has already set.
  void BlockSingleKeys(KeyInputBlockedQuery& query) { query.Blocked |= TextFocus::IsEditingText(); }

  // Covers a user who was silenced before the input appeared. `Silence` and `EndSilence` cover
  // changes while it exists.
  void Prepare(ComponentAddedEvent&, InputNode& input, All<Optional<SilencedNode>> silenced) {
    input.View->SetAvailable(!silenced);
  }
  void Silence(ComponentAddedEvent&, SilencedNode&, All<InputNode> input) { input->View->SetAvailable(false); }
  void EndSilence(ComponentRemovedEvent&, SilencedNode&, All<InputNode> input) { input->View->SetAvailable(true); }

 private:
  static void Send(InputField& field, const Node& channel) {
    const std::string text = CleanChatText(field.Text());
    // A text such as "<b></b>" is empty once cleaned. It is not posted, and the field keeps what
    // was typed.
    if (text.empty()) return;
    Post(text, channel);
    Clear(field);
  }
  static void Clear(InputField& field) {
    field.SetText("");
    // Keeps the focus in the line after sending, so that the next message can be typed at once.
    field.ActivateInputField();
  }
};
INSTALL("ChatInstaller.Install", 500, ChatInputSystem);

/// Runs commands, and posts all other texts.
class ChatSendHandler : public EntityLookup {
 public:
  static constexpr std::string_view LinkPrefix = "chat:";

  struct ChannelNode : Node {
    Has<ChannelHistory> History;
  };

  ChatSendHandler() {
    On<&ChatSendHandler::Submit>();
    On<&ChatSendHandler::FollowLink>();
    On<&ChatSendHandler::TakeText>();
    On<&ChatSendHandler::ProvideBuilder>();
    On<&ChatSendHandler::RunOrPost>();
  }

  // Cleans the text before it becomes a `ChatTextInput`, because `RunOrPost` uses the text as it
  // arrives. Requests with nothing left are dropped.
  void Submit(ChatSendRequest& request, All<ShownChannelNode> channel, All<UserNode> user) {
    if (std::string text = CleanChatText(request.Text); !text.empty()) Enter(std::move(text), *channel, *user);
  }

  void FollowLink(ChatLineClicked& click, All<ShownChannelNode> channel, All<UserNode> user) {
    if (click.AsksAboutSender()) return;
    std::shared_ptr<EcsEvent> command;  // links only run commands, because other players choose the text of a link
    // A link that is no valid command does nothing; it is not posted as a message.
    if (ChatCommands::TryRun(click.LinkId, command))
      NewEvent(command).AttachNode(*channel).AttachNode(*user).Schedule();
  }

  // Claims only links with the chat prefix and leaves `Result` untouched for all others. The event
  // keeps the whole text, and `TakeText` removes the prefix later: "chat:/talk Marina" becomes
  // "/talk Marina".
  void ProvideBuilder(TextLinkEvent& link, Node& asked) {
    if (!link.Text.starts_with(LinkPrefix)) return;
    const auto text = std::make_shared<ChatLinkEvent>();
    text->Text = link.Text;
    link.Result.emplace(NewEvent(text)).AttachNode(asked);
  }

  void TakeText(ChatLinkEvent& link, All<ShownChannelNode> channel, All<UserNode> user) {
    Enter(ReplaceAll(link.Text, LinkPrefix, ""), *channel, *user);
  }

  // Uses the channel and user that `Enter` attached to the event. "/talk Marina" schedules a
  // `ChatTalkEvent`, while "/talk" without a name is posted as it stands.
  void RunOrPost(ChatTextInput& input, ChannelNode& channel, UserNode& user) {
    std::shared_ptr<EcsEvent> command;
    if (!ChatCommands::TryRun(input.Text, command)) return Post(input.Text, channel);
    NewEvent(command).AttachNode(channel).AttachNode(user).Schedule();
  }

 private:
  void Enter(std::string text, const Node& channel, const Node& user) {
    ChatTextInput input;
    input.Text = std::move(text);
    NewEvent(input).AttachNode(channel).AttachNode(user).Schedule();
  }
};
INSTALL("ChatInstaller.Install", 500, ChatSendHandler);

}  // namespace

std::string CleanChatText(std::string_view text) {
  // The first group takes its tags with any attributes, the second only bare or with a value after
  // "=". So "<size=20>" and "</b>" go, but "<bold>" stays. Being static, the pattern is built
  // once.
  static const TextPattern tags("(</?(?:link|sprite|quad|material)\\b[^>]*>)|(</?(?:b|i|u|s|size|color)(?:=[^>]*)?>)",
                                true);
  // The outer `Trim` is needed because removing a tag can expose spaces: "<b> hi</b>" first
  // becomes " hi".
  return Trim(tags.Replace(Trim(text), ""));
}

bool ChatInputView::IsSelected() const {
  const Ref<EventSystem> system = EventSystem::Current();
  // Without a current event system nothing counts as selected, so Return sends nothing.
  return system && system->CurrentSelectedGameObject() == Input->GetGameObject();
}

// Locks or unlocks the field and changes the placeholder with it, so that a silenced player sees
// the reason.
void ChatInputView::SetAvailable(bool isAvailable) const {
  Input->SetInteractable(isAvailable);
  Input->Placeholder()->GetComponent<Text>()->SetContent(
      LocalizedKey{isAvailable ? "chat.type" : "chat.silenced"}.Text());
}

void ChatInputView::LateUpdate() {
  // `std::exchange` resets the flag in the same step. If it stayed set, the caret would jump to
  // the end in every frame.
  if (std::exchange(WantsCaretAtEnd, false)) Input->MoveTextEnd(false);
}

Ref<ChatInputView> ChatInputView::Build(GameObject& parent) {
  const Ref<InputField> input = Ui::Input(parent, "ChatInput", "chat.type");
  GameObject& object = *input->GetGameObject();
  Ui::OwnEntity(object);
  object.AddComponent<InputFieldAdapter>();
  // The button raises `ChatInputSendEvent`, which `SendOnClick` handles like the Return key, but
  // without asking whether the field is selected.
  Ui::Place(*EntityEvents::AddButton<ChatInputSendEvent>(object, "Send", "chat.send")->GetGameObject(), {1, 0.5f},
            {-56, 0}, {112, 30});
  const Ref<ChatInputView> view = object.AddComponent<ChatInputView>();
  view->Input = input;
  return view;
}

}  // namespace game
