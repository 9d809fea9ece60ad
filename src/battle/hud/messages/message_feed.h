#pragma once

#include <deque>

#include "battle/hud/messages/name_format.h"
#include "content/pictures/named_sprite_switcher.h"
#include "content/pictures/sprite_by_key_image.h"
#include "platform/animation/animator.h"
#include "platform/core/pattern.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"

namespace game {

class HudMessageFeedLine;

struct FeedTextSegment : Behaviour {
  Ref<RectTransform> Root;
  Ref<Text> Label;
  FIELDS(Behaviour, Root, Label)
};
/// A part of a line with a player's name and icon.
struct FeedIconSegment : Behaviour {
  Ref<RectTransform> Root;
  Ref<SpriteByKeyImage> Icon;  // its sprites are named "1", "2" and so on
  Ref<Text> Label;
  FIELDS(Behaviour, Root, Icon, Label)
};
struct FeedSpriteSegment : Behaviour {
  Ref<RectTransform> Root;
  Ref<NamedSpriteSwitcher> Sprite;
  FIELDS(Behaviour, Root, Sprite)
};
/// On a segment of a line whose parent is the next segment: places the segment to the left of its parent.
class ChainedSegment : public Behaviour, public ILayoutIgnorer {
 public:
  FIELDS(Behaviour)
  bool IsChained = false;
  bool IgnoreLayout() const override { return IsChained; }
  void SetChained(bool value);
};

// Messages that a line sends to its feed.

struct FeedLineShown {
  Ref<HudMessageFeedLine> Line;
};
struct FeedLineHidden {
  Ref<HudMessageFeedLine> Line;
};
struct FeedLineAdded {};  // sent to the feed's own object

class HudMessageFeedLine : public Behaviour {
 public:
  Ref<RectTransform> Root;
  Ref<LayoutElement> HeightSource;
  Ref<platform::Animator> Animator;
  Ref<Transform> SegmentParent;
  FIELDS(Behaviour, Root, HeightSource, Animator, SegmentParent)
  Ref<Transform> LastSegment;
  bool Hiding = false;
  float Height = 0;  // as last reported; still valid after the line was destroyed

  /// Adds a segment. If `chain` is true, the earlier segments become its children.
  virtual void Append(const Ref<Transform>& segment, bool chain);
  void Show();
  void Hide();

  // Called by the animation of the line.
  void ReportHeight();
  void NotifyHidden();

 protected:
  // Returns the previous segment if it is now a child of the new one, otherwise null.
  Ref<Transform> Place(const Ref<Transform>& segment, bool chain);
};

/// The visible column of lines.
class HudMessageFeedView : public Behaviour {
 public:
  int MaxLines = 5;
  Ref<HudMessageFeedLine> LinePrefab;
  Ref<FeedTextSegment> TextSegmentPrefab;
  Ref<FeedIconSegment> IconSegmentPrefab;
  Ref<FeedSpriteSegment> SpriteSegmentPrefab;
  Ref<Transform> ContentParent;
  Ref<RectTransform> Content;  // the part that scrolls
  Ref<VerticalLayoutGroup> Layout;
  FIELDS(Behaviour, MaxLines, LinePrefab, TextSegmentPrefab, IconSegmentPrefab, SpriteSegmentPrefab, ContentParent,
         Content, Layout)
  std::vector<Ref<HudMessageFeedLine>> Lines;  // oldest first

  Vector2 ContentPosition() const { return Content->AnchoredPosition(); }
  void SetContentPosition(const Vector2& position) { Content->SetAnchoredPosition(position); }
  int ChildCount() const { return ContentParent->ChildCount(); }
  Ref<HudMessageFeedLine> NewLine() const;
  Ref<FeedTextSegment> NewTextSegment() const { return Instantiate(TextSegmentPrefab); }
  Ref<FeedIconSegment> NewIconSegment() const { return Instantiate(IconSegmentPrefab); }
  Ref<FeedSpriteSegment> NewSpriteSegment() const { return Instantiate(SpriteSegmentPrefab); }
  void AddLine(const Ref<HudMessageFeedLine>& line);
  void RemoveLine(const Ref<HudMessageFeedLine>& line);
  void Clear();
};

/// Shows short messages, one per line. Only the latest lines are visible. Older lines fade out, and are removed when
/// they have scrolled out of view.
class HudMessageFeed : public Behaviour,
                       public IHudMessageSink,
                       public Receives<FeedLineShown>,
                       public Receives<FeedLineHidden> {
 public:
  /// A player's name inside a message.
  struct FeedToken {
    std::string Text;
    int Index;  // number of the player's icon
    platform::Color Color;
  };
  // The text "<sprite=flag>" shows the sprite named "flag".
  static constexpr std::array<std::string_view, 3> SpriteMarkers{"<sprite", "=", ">"};

  bool Chain = true;
  Ref<HudMessageFeedView> View;
  FIELDS(Behaviour, Chain, View)
  int LineCount = 0;  // lines that were added and not yet removed
  float TargetY = 0;  // position to which the column scrolls
  int Spacing = 0;
  std::deque<Ref<HudMessageFeedLine>> RemovalQueue;  // hidden lines that may still have to scroll out of view

  void Post(std::string_view text) override;
  void Clear() override;
  void AddLine(std::string_view text);
  void AddHeight(float height) { TargetY += static_cast<float>(Spacing) + height; }
  void EnqueueRemoval(const Ref<HudMessageFeedLine>& line);

  void SplitIntoSegments(std::string_view text, HudMessageFeedLine& line) const;
  void AppendText(std::string_view piece, HudMessageFeedLine& line) const;
  void AppendToken(std::string_view token, HudMessageFeedLine& line) const;
  std::optional<FeedToken> ParseToken(std::string_view token) const;
  std::optional<FeedToken> MakeToken(std::string_view index, std::string_view colour, std::string_view text) const;
  int ParseIndex(std::string_view text) const;  // -1 if there is no such icon

  void Awake() override;
  void Update() override;
  void On(const FeedLineShown& message) override;
  void On(const FeedLineHidden& message) override { EnqueueRemoval(message.Line); }

 private:
  Routine PostRoutine(std::string text);
  bool Has(const Ref<HudMessageFeedLine>& line) const;  // false if the feed was cleared in the same frame
  void RemoveLine(const Ref<HudMessageFeedLine>& line);

  TextPattern tokenPattern{"⟦[0-9]+:[0-9A-Fa-f]{6}:[^:⟦⟧]*⟧"};
};

/// A line that moves its latest segment aside, once the width of the previous segment is known.
class ShiftingFeedLine : public HudMessageFeedLine {
 public:
  FIELDS(HudMessageFeedLine)
  void Append(const Ref<Transform>& segment, bool chain) override;

 private:
  Routine Shift(Ref<Transform> previous);
};

}  // namespace game
