/*
 * Builds the lines of the chat window, fills them with messages and handles clicks on them.
 * `Prefab` creates the four layouts, `Awake` connects the links of the texts to the line, and
 * `Bind` shows a message and stores it for later clicks. A click on a text first goes to its
 * `TextLinkHandler`, which reports a link or hands the click on to the line. Links then leave as a
 * `ChatLineClicked` event, and a right click elsewhere shows the message in a tooltip.
 */
#include "account/chat/chat_line.h"

#include "framework/engine/system_target.h"
#include "platform/machine/application.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/ui/event_data.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/text/color_tags.h"
#include "ui/tooltips/tooltip.h"

namespace game {

static Ref<MeshText> AddLinkedText(GameObject& line, std::string_view name) {
  return Ui::Add<MeshText>(line, name, [](MeshText& text) {
    text.SetFontSize(TextSize::Plain);
    text.SetColor(UiSurface::Text);
    text.GetGameObject()->AddComponent<TextLinkHandler>()->Text = Ref(&text);
    // Takes the free width of the row, which pushes the time to its end.
    text.GetGameObject()->AddComponent<LayoutElement>()->SetFlexibleWidth(1);
  });
}

// Switches the object off and on so that its components are enabled anew. It ends up active, even
// if it was inactive before.
void TextLinkHandler::Refresh() const {
  GetGameObject()->SetActive(false);
  GetGameObject()->SetActive(true);
}

void TextLinkHandler::OnPointerClick(PointerEventData* data) {
  const int link = Text->FindIntersectingLink(Vector3(data->Position.X, data->Position.Y, 0), data->PressEventCamera());
  if (link < 0) {  // the click is not on a link, but on the line
    // The text receives the click in place of the line around it, so without this call a right
    // click on the words would show no tooltip.
    if (const auto line = GetComponentInParent<ChatLineView>()) line->OnPointerClick(data);
    return;
  }
  const std::string id = At(Text->Links(), link).Id;
  if (!id.empty()) OnLink ? OnLink(data, id) : Application::OpenURL(id);
}

Ref<ChatLineView> ChatLineView::Prefab(bool isOwn, bool hasHeader) {
  const std::string name = FormatText("{0}Line{1}", isOwn ? "Own" : "", hasHeader ? "WithHeader" : "");
  return Ui::Prefab<ChatLineView>(name, [=](ChatLineView& line, GameObject& root) {
    root.AddComponent<VerticalLayoutGroup>();
    line.TooltipAnchor = root.AddComponent<Image>();
    // Invisible, but it gives the whole line an area that the pointer can hit.
    root.GetComponent<Image>()->SetColor(Color::Clear);
    line.HasHeader = hasHeader;
    const Ref<GameObject> first = Ui::Row(root, hasHeader ? "Header" : "Line");  // the row that ends with the time
    first->GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
    if (hasHeader) {
      line.PlayerDecoration = Ui::Child(*first, "Player");
      line.Icon = Ui::Icon(*line.PlayerDecoration, "Icon");
      line.SystemDecoration = Ui::Child(*first, "System");
      Ui::Icon(*line.SystemDecoration, "Icon")->Key = "bell";
      // Both signs get the same width, so the sender's name starts at the same place whichever of
      // them `Bind` shows.
      for (const auto& sign : {line.PlayerDecoration, line.SystemDecoration})
        sign->AddComponent<LayoutElement>()->SetPreferredWidth(20);
      line.HeaderText = AddLinkedText(*first, "Sender");
      line.HeaderText->SetColor(UiSurface::QuietText);
    }
    // With a header, the body gets its own row below it. Without one, it shares the row with the
    // time.
    line.BodyText = AddLinkedText(hasHeader ? root : *first, "Body");
    line.BodyText->SetBreaksWords(true);
    if (isOwn) line.BodyText->SetAlignment(TextAnchor::UpperRight);
    line.TimeText = Ui::Note(*first, "Time");
  });
}

void ChatLineView::Awake() {
  for (const Ref<Text>& text : {HeaderText, BodyText}) {
    // Lines without a header have no `HeaderText`.
    if (text)
      text->GetComponent<TextLinkHandler>()->OnLink = [self = Ref(this)](auto* data, auto& id) {
        self->OnLinkClicked(data, id);
      };
  }
}

void ChatLineView::Bind(const ChatMessage& message) {
  BodyText->SetContent(message.BodyText());
  TimeText->SetContent(message.Time);
  // Prefabs without a header never set these parts, so they must not be touched then.
  if (HasHeader && !Plain) {
    HeaderText->SetContent(message.HeaderText());
    PlayerDecoration->SetActive(!message.IsSystem);
    SystemDecoration->SetActive(message.IsSystem);
    if (!message.IsSystem) Icon->SetKey(message.IconKey.empty() ? "friend" : message.IconKey);
  }
  // Clicks are ignored until a message is stored here, and later ones use its sender and text.
  Message = message;
}

void ChatLineView::OnLinkClicked(PointerEventData* data, const std::string& linkId) {
  if (!Message || Message->IsSystem) return;
  ChatLineClicked click;
  click.PointerData = data;
  click.LinkId = linkId;
  click.SenderId = Message->SenderId;
  EngineAccess::SendEvent(click, *SystemTarget::Create());
  // Shift copies the link's id in addition to sending the event, not instead of it.
  if (Input::GetKey(KeyCode::LeftShift)) Clipboard::Text = linkId;
}

void ChatLineView::OnPointerClick(PointerEventData* data) {
  const Ref<TooltipPresenter> tooltip = TooltipPresenter::Instance();  // null in a battle
  if (data->Button != PointerButton::Right || !Message || !tooltip || !TooltipAnchor) return;
  tooltip->ShowAt(Input::MousePosition(), WithoutMarkup(Message->SenderName + ": " + Message->Text));
  isTooltipShown = true;
}

void ChatLineView::HideTooltip() {
  const Ref<TooltipPresenter> tooltip = TooltipPresenter::Instance();
  // The flag keeps a line from hiding a tooltip that another line has shown. It comes first in the
  // condition so that it is reset even if there is no presenter.
  if (std::exchange(isTooltipShown, false) && tooltip) tooltip->Hide();
}

}  // namespace game
