/*
 * Turns each posted text into a line of text, icon and sprite segments and scrolls a column of
 * such lines upwards. AddLine builds a line and starts its animation, which calls back twice:
 * ReportHeight raises TargetY by the height of the line, and NotifyHidden queues the line for
 * removal. Update moves the column towards TargetY and removes queued lines. TargetY, the column's
 * position and LineCount have to change together, so lines leave through
 * HudMessageFeed::RemoveLine or Clear and not through the view alone.
 */
#include "battle/hud/messages/message_feed.h"

#include <ranges>

#include "platform/ui/image.h"
#include "ui/animation/clips.h"
#include "ui/building/component_util.h"

namespace game {

// The left middle of the parent is the anchor and the right middle of the segment is the pivot, so
// the two edges touch. False clears only the flag and leaves the rectangle as it is.
void ChainedSegment::SetChained(bool value) {
  IsChained = value;
  if (!value) return;
  auto rect = GetComponent<RectTransform>();
  rect->SetAnchorMin({0, 0.5f});
  rect->SetAnchorMax({0, 0.5f});
  rect->SetPivot({1, 0.5f});
  rect->SetAnchoredPosition({0, 0});
}

// Nests the chain: after A, B and C, C is in SegmentParent, B in C and A in B. Callers set
// LastSegment afterwards, because it must still be the previous segment here.
Ref<Transform> HudMessageFeedLine::Place(const Ref<Transform>& segment, bool chain) {
  segment->SetParent(SegmentParent, false);
  if (!chain || !LastSegment) return {};
  LastSegment->SetParent(segment, false);
  ComponentUtil::GetOrAddOn<ChainedSegment>(LastSegment)->SetChained(true);
  return LastSegment;
}

void HudMessageFeedLine::Append(const Ref<Transform>& segment, bool chain) {
  Place(segment, chain);
  LastSegment = segment;
}

void HudMessageFeedLine::Show() { Animator->SetTrigger(ShowTrigger); }

void HudMessageFeedLine::Hide() {
  // AddLine calls Hide again for surplus lines that have not been removed yet; the flag keeps the
  // trigger from being set twice.
  if (Hiding || !Animator) return;
  Hiding = true;
  Animator->SetTrigger(HideTrigger);
}

void HudMessageFeedLine::ReportHeight() {
  Height = HeightSource->PreferredHeight();
  SendUpwards(FeedLineShown{*this}, Receiver::Required);
}
void HudMessageFeedLine::NotifyHidden() { SendUpwards(FeedLineHidden{*this}, Receiver::Required); }

void ShiftingFeedLine::Append(const Ref<Transform>& segment, bool chain) {
  // Shift reads LastSegment only at the end of the frame, so segments added in one frame all move
  // the final one. With previous widths 30 and 50 it moves right by 80, and the chain then begins
  // where the line begins.
  if (auto previous = Place(segment, chain)) StartCoroutine(Shift(previous));
  LastSegment = segment;
}

Routine ShiftingFeedLine::Shift(Ref<Transform> previous) {
  co_await EndOfFrame();
  auto last = LastSegment->GetComponent<RectTransform>();
  Vector2 position = last->AnchoredPosition();
  position.X += previous->GetComponent<RectTransform>()->Rect().Width;
  last->SetAnchoredPosition(position);
}

Ref<HudMessageFeedLine> HudMessageFeedView::NewLine() const {
  auto line = Instantiate(LinePrefab);
  line->Root->SetParent(ContentParent, false);
  return line;
}

void HudMessageFeedView::AddLine(const Ref<HudMessageFeedLine>& line) {
  Lines.push_back(line);
  line->Show();
}

// `line` must not refer to an element of Lines, which std::erase would overwrite or destroy; Clear
// therefore passes a copy.
void HudMessageFeedView::RemoveLine(const Ref<HudMessageFeedLine>& line) {
  std::erase(Lines, line);
  // Deactivated at once, because a destroyed object still takes up its line until the end of the frame.
  line->GetGameObject()->SetActive(false);
  Destroy(line->GetGameObject());
}

void HudMessageFeedView::Clear() {
  while (!Lines.empty()) RemoveLine(Ref(Lines.front()));
  SetContentPosition({0, 0});
}

void HudMessageFeed::Awake() {
  Spacing = TruncToInt32(View->Layout->Spacing());
  View->SetContentPosition({View->ContentPosition().X, TargetY});
}

void HudMessageFeed::Post(std::string_view text) { StartCoroutine(PostRoutine(std::string(text))); }

Routine HudMessageFeed::PostRoutine(std::string text) {
  co_await Seconds(0.1f);
  AddLine(text);
  co_await EndOfFrame();
  Send(FeedLineAdded{});
}

bool HudMessageFeed::Has(const Ref<HudMessageFeedLine>& line) const {
  return std::ranges::find(View->Lines, line) != View->Lines.end();
}
void HudMessageFeed::On(const FeedLineShown& message) {
  if (Has(message.Line)) AddHeight(message.Line->Height);
}
void HudMessageFeed::EnqueueRemoval(const Ref<HudMessageFeedLine>& line) {
  if (Has(line)) RemovalQueue.push_back(line);
}

void HudMessageFeed::AddLine(std::string_view text) {
  auto line = View->NewLine();
  SplitIntoSegments(text, *line);
  // Lines that are fading still count. With MaxLines 5, the sixth line gives a surplus of 1 and
  // hides the oldest.
  int surplus = ++LineCount - View->MaxLines;
  for (int i = 0; i < surplus; ++i) At(View->Lines, i)->Hide();  // the new line is not in the list yet
  View->AddLine(line);
}

void HudMessageFeed::Update() {
  if (!RemovalQueue.empty()) {
    Ref<HudMessageFeedLine> oldest = RemovalQueue.front();
    // Waits until the column has risen by the line's height and the spacing, so that RemoveLine
    // does not push the position below 0. At most one line goes per frame.
    if (View->ContentPosition().Y - oldest->Height - static_cast<float>(Spacing) >= 0) {
      RemovalQueue.pop_front();
      RemoveLine(oldest);
    }
  }
  if (View->ChildCount() == 0) return;
  Vector2 position = View->ContentPosition();
  // The speed grows with TargetY, so the way from 0 to a fixed target takes about a second. The
  // minimum below stops an overshoot.
  if (TargetY > position.Y) position.Y += TargetY * Time::DeltaTime();
  position.Y = std::min(position.Y, TargetY);
  View->SetContentPosition(position);
}

void HudMessageFeed::RemoveLine(const Ref<HudMessageFeedLine>& line) {
  // Target and position drop by the same amount, so the remaining lines stay where they are on the
  // screen.
  float height = static_cast<float>(Spacing) + line->Height;
  TargetY -= height;
  View->SetContentPosition(View->ContentPosition() - Vector2(0, height));
  if (line) View->RemoveLine(line);
  --LineCount;
}

void HudMessageFeed::Clear() {
  LineCount = 0;
  TargetY = 0;
  RemovalQueue.clear();
  View->Clear();
}

void HudMessageFeed::SplitIntoSegments(std::string_view text, HudMessageFeedLine& line) const {
  int cursor = 0;
  for (const PatternMatch& token : tokenPattern.FindAll(text)) {
    if (token.Start > cursor) AppendText(TextCut(text, cursor, token.Start - cursor), line);
    AppendToken(token.Text, line);
    cursor = token.Start + token.Length;
  }
  AppendText(TextCut(text, cursor), line);
}

void HudMessageFeed::AppendText(std::string_view piece, HudMessageFeedLine& line) const {
  if (piece.empty()) return;
  if (piece.starts_with(SpriteMarkers[0])) {
    auto segment = View->NewSpriteSegment();
    std::string name(piece);
    for (std::string_view marker : SpriteMarkers) name = ReplaceAll(name, marker, "");
    segment->Sprite->SetSpriteByName(name);
    line.Append(segment->Root, Chain);
  } else {
    auto segment = View->NewTextSegment();
    segment->Label->SetContent(piece);
    line.Append(segment->Root, Chain);
  }
}

void HudMessageFeed::AppendToken(std::string_view text, HudMessageFeedLine& line) const {
  auto token = ParseToken(text);
  // A token with an unknown icon is shown as it was written, brackets included.
  if (!token) return AppendText(text, line);
  auto segment = View->NewIconSegment();
  segment->Icon->SetByName(platform::ToText(token->Index));
  segment->Label->SetContent(token->Text);
  segment->Label->SetColor(token->Color);
  segment->Icon->GetComponent<Image>()->SetColor(token->Color);
  line.Append(segment->Root, Chain);
}

std::optional<HudMessageFeed::FeedToken> HudMessageFeed::ParseToken(std::string_view token) const {
  std::string inner = TextCut(token, 1, TextLength(token) - 2);
  // The parts point into `inner`, so MakeToken copies the text before `inner` goes away.
  std::vector<std::string_view> parts;
  for (auto part : std::views::split(std::string_view(inner), HudNameFormat::Separator)) {
    parts.emplace_back(part.begin(), part.end());
  }
  if (parts.size() != 3) return {};
  return MakeToken(parts[0], parts[1], parts[2]);
}

std::optional<HudMessageFeed::FeedToken> HudMessageFeed::MakeToken(std::string_view index, std::string_view colour,
                                                                   std::string_view text) const {
  int icon = ParseIndex(index);
  Color parsed;
  bool isColour = ColorUtility::TryParseHtmlString("#" + ToLower(colour), parsed);
  if (icon == -1 || !isColour) return {};
  return FeedToken{std::string(text), icon, parsed};
}

int HudMessageFeed::ParseIndex(std::string_view text) const {
  int index;
  if (!TryParseInt32(text, index)) return -1;
  return index >= 1 && index <= View->IconSegmentPrefab->Icon->VariantCount() ? index : -1;
}

}  // namespace game
