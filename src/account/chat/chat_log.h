#pragma once

#include "account/chat/chat_line.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/input_field.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_rect.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

/// The tab of a channel, and a component of the channel's entity.
class ChannelTab : public Behaviour, public IComponent {
 public:
  Color NormalColour = UiSurface::QuietText, SelectedColour = UiSurface::Text;
  Ref<Graphic> ColourTarget;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Title, UnreadText;
  Ref<GameObject> UnreadMarker;
  FIELDS(Behaviour, NormalColour, SelectedColour, ColourTarget, Icon, Title, UnreadText, UnreadMarker)
  std::shared_ptr<IEntity> Channel;
  int UnreadCount = 0;

  static Ref<ChannelTab> Prefab();
  void SetUnread(int count);
  void ShowSelected() const;
  void ShowNormal() const;
  void SetIcon(std::string_view key) const { Icon->SetKey(key); }
  const std::string& IconKey() const { return Icon->Key; }
  const std::string& TitleText() const { return Title->Content(); }
  void OnClick() const;
  void OnDestroy() override;
};

struct ChannelStyle {
  std::int32_t Type = 0;
  Color Colour = Color::White;
  std::string IconKey;
  LocalizedKey Name;
  Ref<ChannelTab> TabPrefab;
  RECORD(Type, Colour, IconKey, Name, TabPrefab)
};

struct TabParent {
  Ref<Transform> Parent;
  int Group = 0;
  RECORD(Parent, Group)
};

struct MenuChatMarker : Behaviour, IComponent {};  // on the window with the menu's channels

/// The chat window: open, collapsed to a preview of the newest message, or hidden.
class ChatLog : public Behaviour, public IComponent, public IScreenStateListener {
 public:
  static constexpr std::size_t MaxLines = 50;

  Ref<CanvasGroup> InputGroup, CollapsedGroup;
  Ref<GameObject> OpenOnlyObject, CollapsedOnlyObject;
  int MaxLengthForLineBreak = 200, InputBaseHeight = 60, MaxLineBreaks = 5;
  Ref<RectTransform> InputRect;
  Ref<InputField> TextInput;
  Ref<GameObject> InputUnavailableObject, InputAvailableObject;
  Ref<Text> PreviewText, BadgeText;
  Ref<GameObject> BadgeObject;
  Ref<ScrollRect> Scroll, TabScroll;
  Ref<SpriteByKeyImage> HeaderIcon, HeaderIcon2;
  Ref<GameObject> HeaderBadge, DirectHeaderBadge;
  Ref<Text> HeaderText;
  Ref<ChatLineView> OwnLinePrefabWithHeader, OwnLinePrefab, LinePrefabWithHeader, LinePrefab;
  Ref<Transform> Content;
  std::vector<ChannelStyle> Styles;  // channels of other types use the first style
  std::vector<TabParent> TabParents;
  FIELDS(Behaviour, InputGroup, CollapsedGroup, OpenOnlyObject, CollapsedOnlyObject, MaxLengthForLineBreak,
         InputBaseHeight, MaxLineBreaks, InputRect, TextInput, InputUnavailableObject, InputAvailableObject,
         PreviewText, BadgeText, BadgeObject, Scroll, TabScroll, HeaderIcon, HeaderIcon2, HeaderBadge,
         DirectHeaderBadge, HeaderText, OwnLinePrefabWithHeader, OwnLinePrefab, LinePrefabWithHeader, LinePrefab,
         Content, Styles, TabParents)
  bool IsHidden = false;
  bool StickToBottom = true;  // the log follows its newest line
  int UnreadTotal = 0;
  std::vector<Ref<ChatLineView>> Lines;  // the oldest first

  /// Makes the object a collapsed chat window. Its input is hidden, because the input writes to the menu's channels.
  /// The caller places the object and gives it an entity.
  static Ref<ChatLog> Build(GameObject& object);
  static Ref<ChatLog> BuildForMenu(GameObject& parent);

  void Open();
  void Collapse();
  void Hide();
  void CollapseIfShown();
  bool IsOpen() const { return InputGroup->Interactable; }
  int RefreshChildren() const;
  void ApplyScreenState();
  void OnScreenStateChanged(int code) override;
  void SetInputAvailable(bool available) const;
  void SuppressWheelWhileOpen() const;

  static void SendText(std::string_view text);
  void OnSubmit();
  void OnSendButton();
  void OnInputChanged() { resizeCountdown = 1; }
  void ResetInputHeight() const { SetInputHeight(static_cast<float>(InputBaseHeight)); }

  void AddLine(const ChatMessage& message);
  void Rebuild(std::int32_t channelType, const std::vector<ChatMessage>& messages);
  void FormatLine(const ChatMessage& message) const;  // shows the message in the preview
  void ScrollToNewest();
  void OnContentChanged();
  void OnScroll(Vector2 position);
  void SetUnreadTotal(int count);
  void RefreshBadge() const { BadgeObject->SetActive(UnreadTotal > 0); }

  Color ColourOf(std::int32_t channelType) const { return StyleOf(channelType).Colour; }
  static int GroupOf(std::int32_t channelType);
  Ref<ChannelTab> CreateTab(std::int32_t channelType) const;
  void SetTabLabel(const ChannelTab& tab, std::int32_t channelType, std::string_view name) const;
  void ScrollToTab(const ChannelTab& tab) const;
  void SetHeader(std::string_view iconKey, std::string_view title, bool isDirect) const;

  void Update() override;
  void LateUpdate() override;  // after other windows have checked which one handles the back key

 private:
  const ChannelStyle& StyleOf(std::int32_t channelType) const;
  void ShowParts(bool open, bool collapsed);
  void SetInputHeight(float height) const;
  void ClearInput();
  Ref<ChatLineView> CreateLine(const ChatMessage& message, bool withHeader);
  void DropOldestLine();
  void DropOldestLineAbove();
  void AnswerKeys();
  bool IsPressedOutside() const;  // whether the player clicks on something behind the window

  int resizeCountdown = 0, scrollCountdown = 0;  // frames to wait for the layout
  int lineBreakCount = 0;
  int openedIn = 0;  // frame in which the window was opened last
  float lastScrollY = 0;
  bool wasTyping = false;  // state of the previous frame; the Return key ends the typing before `Update`
};

}  // namespace game
