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
/// A name with its icon.
struct FeedIconSegment : Behaviour {
  Ref<RectTransform> Root;
  Ref<SpriteByKeyImage> Icon;  // its sprites are named "1", "2" ...
  Ref<Text> Label;
  FIELDS(Behaviour, Root, Icon, Label)
};
struct FeedSpriteSegment : Behaviour {
  Ref<RectTransform> Root;
  Ref<NamedSpriteSwitcher> Sprite;
  FIELDS(Behaviour, Root, Sprite)
};
/// Hangs a piece to the left of the piece that it is a child of.
class ChainedSegment : public Behaviour, public ILayoutIgnorer {
 public:
  FIELDS(Behaviour)
  bool IsChained = false;
  bool IgnoreLayout() const override { return IsChained; }
  void SetChained(bool value);
};

// Messages of a line to its feed.

struct FeedLineShown {
  Ref<HudMessageFeedLine> Line;
};
struct FeedLineHidden {
  Ref<HudMessageFeedLine> Line;
};
struct FeedLineAdded {};  // to the feed's own object

class HudMessageFeedLine : public Behaviour {
 public:
  Ref<RectTransform> Root;
  Ref<LayoutElement> HeightSource;
  Ref<platform::Animator> Animator;
  Ref<Transform> SegmentParent;
  FIELDS(Behaviour, Root, HeightSource, Animator, SegmentParent)
  Ref<Transform> LastSegment;
  bool Hiding = false;
  float Height = 0;  // as reported; still readable when the line is gone

  /// The new segment takes the earlier ones along as its children.
  virtual void Append(const Ref<Transform>& segment, bool chain);
  void Show();
  void Hide();

  // Called by its clips.
  void ReportHeight();
  void NotifyHidden();

 protected:
  Ref<Transform> Place(const Ref<Transform>& segment, bool chain);  // the segment that was chained to it, if any
};

/// The column of lines.
class HudMessageFeedView : public Behaviour {
 public:
  int MaxLines = 5;
  Ref<HudMessageFeedLine> LinePrefab;
  Ref<FeedTextSegment> TextSegmentPrefab;
  Ref<FeedIconSegment> IconSegmentPrefab;
  Ref<FeedSpriteSegment> SpriteSegmentPrefab;
  Ref<Transform> ContentParent;
  Ref<RectTransform> Content;  // scrolls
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

/// Short messages, one line each. The latest few show; older ones fade and are taken away once they are scrolled out.
class HudMessageFeed : public Behaviour,
                       public IHudMessageSink,
                       public Receives<FeedLineShown>,
                       public Receives<FeedLineHidden> {
 public:
  /// A name that the text mentions.
  struct FeedToken {
    std::string Text;
    int Index;  // of its icon
    platform::Color Color;
  };
  // A piece "<sprite=flag>" is the sprite of that name.
  static constexpr std::array<std::string_view, 3> SpriteMarkers{"<sprite", "=", ">"};

  bool Chain = true;
  Ref<HudMessageFeedView> View;
  FIELDS(Behaviour, Chain, View)
  int LineCount = 0;  // added and not yet removed
  float TargetY = 0;  // to where the column scrolls
  int Spacing = 0;
  std::deque<Ref<HudMessageFeedLine>> RemovalQueue;  // hidden, but perhaps not scrolled out yet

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
  int ParseIndex(std::string_view text) const;  // -1 when there is no such icon

  void Awake() override;
  void Update() override;
  void On(const FeedLineShown& message) override;
  void On(const FeedLineHidden& message) override { EnqueueRemoval(message.Line); }

 private:
  Routine PostRoutine(std::string text);
  bool Has(const Ref<HudMessageFeedLine>& line) const;  // it may have been cleared in this very frame
  void RemoveLine(const Ref<HudMessageFeedLine>& line);

  TextPattern tokenPattern{"⟦[0-9]+:[0-9A-Fa-f]{6}:[^:⟦⟧]*⟧"};
};

/// A line whose latest segment makes room for the one before it once that one has its width.
class ShiftingFeedLine : public HudMessageFeedLine {
 public:
  FIELDS(HudMessageFeedLine)
  void Append(const Ref<Transform>& segment, bool chain) override;

 private:
  Routine Shift(Ref<Transform> previous);
};

}  // namespace game
