#pragma once

#include "account/notices/notice_cards.h"
#include "framework/event.h"
#include "framework/group.h"
#include "menus/competitions/timed_entry_rules.h"
#include "platform/ui/font.h"
#include "services/config/localized_text_source.h"

namespace platform {
class Button;
class Image;
class Material;
class RawImage;
class RectTransform;
class ScrollRect;
class Text;
class Texture2D;
}  // namespace platform

namespace game {

/// Groups an entry, which has a `NoticeFilter`, with the entity that has the entry's name and picture.
class TimedEntryGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

struct TimedEntryRefreshEvent : EcsEvent {};  // to an entry: updates its card

// To the entry, and forwarded to the server.
struct TimedEntryChoiceEvent : EcsEvent, SharedMarker {
  enum Choices { Join = 0, SideOne = 1, SideTwo = 2 };
  std::int32_t Choice = Join;
  FIELDS(EcsEvent, Choice)
};
struct TimedEntryActionEvent : EcsEvent, SharedMarker {};  // the user wants to watch

/// The texts of the panel. The configuration can replace these default texts.
class TimedEntriesTexts : public LocalizedTextSource {
 public:
  std::string JoinLabel = "Join", SideOneLabel = "Left side", SideTwoLabel = "Right side",
              SecondaryActionLabel = "Watch";
  std::string BackLabel = "Back", SingleListCaption = "Players", NoTimerText = "Waiting", ScoreCaption = "Score";
  std::string CountdownFormat = "Starts in {0}", ExtraValueFormat = "{0} watching", CountFormat = "{0} / {1} players";
  FIELDS(LocalizedTextSource, JoinLabel, SideOneLabel, SideTwoLabel, SecondaryActionLabel, BackLabel, SingleListCaption,
         NoTimerText, ScoreCaption, CountdownFormat, ExtraValueFormat, CountFormat)

  void Refresh() override;
};

/// The look of a card that the player cannot use.
class LockLook : public Behaviour {
 public:
  Ref<GameObject> OverlayPrefab;
  Ref<platform::Material> Material;
  FIELDS(Behaviour, OverlayPrefab, Material)
};

struct TimedEntryRow {
  EntityId Id = 0;
  std::shared_ptr<IEntity> Entity, InfoEntity;
  NoticeFilter Data;
  std::string Name;
  Ref<Texture2D> Picture;
  float Stamp = 0;  // real time at which the data arrived

  Ref<GameObject> Card, LockOverlay;
  Ref<RawImage> CardPicture;
  Ref<Text> Title, ModeText, TimerText, CountText;
  RankBadge Badge;

  int RemainingSeconds() const;
  bool CanUseSecondaryAction() const;
};

struct TimedEntrySlot {
  Ref<GameObject> Root;
  Ref<Text> CountText;
};

/// Shows entries with a countdown as a row of cards, or a selected entry with its participants and buttons. The panel
/// builds its objects from a few templates.
class TimedEntriesPanel : public Behaviour, public IComponent {
 public:
  static constexpr Color SideOneColour{1, 0.42f, 0.36f}, SideTwoColour{0.4f, 0.67f, 1}, CountColour{1, 1, 1, 0.6f};
  static constexpr Vector2 CardSize{420, 600};

  struct Column {
    Ref<Text> Caption;
    Ref<Image> Rule;  // below the caption
    Ref<Transform> Container;
    std::vector<TimedEntrySlot> Slots;
    std::optional<std::string> Signature;  // keys and names in the lines; null: the lines must be built again
  };

  Ref<ScrollRect> ListScroll;
  Ref<Transform> Content;
  Ref<GameObject> TemplateSource;  // a button with a "Label"
  Ref<GameObject> LockSource;      // can have a `LockLook`
  Ref<GameObject> EmptyNote;       // optional
  FIELDS(Behaviour, ListScroll, Content, TemplateSource, LockSource, EmptyNote)
  OrderedMap<EntityId, TimedEntryRow> Entries;
  int UserRank = 0;
  bool UserCanWatch = false;
  EntityId SelectedId = 0;

  // The detail view; null before `EnsureLayout`.
  Ref<GameObject> DetailObject;
  Ref<RawImage> DetailPicture;
  Ref<Text> DetailTitle, DetailInfo, DetailScore;
  std::array<Column, 2> Columns;
  Ref<Button> SideOneButton, SideTwoButton, JoinButton, SecondaryButton;

  static Ref<TimedEntriesPanel> Build(GameObject& object);

  /// Without a picture, the entry keeps its old one.
  TimedEntryRow& AddOrUpdateEntry(IEntity& entity, const NoticeFilter& data, std::string name,
                                  const Ref<Texture2D>& picture);
  void AddOrUpdateEntryWithInfo(IEntity& entity, IEntity& info, const NoticeFilter& data, std::string name,
                                const Ref<Texture2D>& picture);
  void RemoveEntry(const IEntity& entity);
  void SetEntryImage(const IEntity& entity, const Ref<Texture2D>& texture);
  void Clear();
  void Arrange();  // sorts the cards by number of players, or shows a note if there are none
  void SetUserState(int rank, bool canWatch) { UserRank = rank, UserCanWatch = canWatch; }

  void SelectEntry(EntityId id);
  void CloseDetails();
  void SendChoice(int choice);
  void SendAction();
  void RequestScrollReset() { scrollResetPending = true; }

  void OnEnable() override { RequestScrollReset(); }
  void Update() override;
  void OnDisable() override { CloseDetails(); }

 private:
  void RequestRefresh(EcsEvent& action);
  std::string TimerText(const TimedEntryRow& row) const;
  std::string CountOf(const NoticeFilter& data) const;
  void ShowDetails(TimedEntryRow& row);
  void ShowSelected(const TimedEntryRow& row);
  void ShowSides(const NoticeFilter& data);
  void ShowButtons(const TimedEntryRow& row);
  void SetRowLocked(TimedEntryRow& row, bool locked);
  void EnsureBadge(RankBadge& badge, GameObject& parent, const Vector2& position, int level);
  void FillColumn(Column& column, const std::vector<std::string>& names, const std::vector<std::int32_t>& counts,
                  const std::vector<std::string>& keys, int start);

  // In timed_entries_layout.cpp.
  void EnsureLayout();
  void BuildRow(TimedEntryRow& row);
  void BuildDetails();
  void BuildColumn(Column& column, int index);
  TimedEntrySlot BuildLine(Column& column, int place, std::string_view name, std::string_view key);
  Ref<Text> CreateText(GameObject& parent, std::string name, float fontSize, TextAnchor alignment);
  Ref<Button> CreateButton(const std::string& label, float x, float width,
                           std::function<void(TimedEntriesPanel&)> action);
  Ref<SpriteByKeyImage> CreateIcon(GameObject& parent, float x);
  RankBadge CreateBadge(GameObject& parent, const Vector2& position);
  Ref<SpriteByKeyImage> IconTemplate();
  Ref<GameObject> IconSource();

  Ref<TimedEntriesTexts> texts;
  Ref<Transform> templatesRoot;
  Ref<Text> textTemplate;
  Ref<GameObject> buttonTemplate, lockOverlayTemplate, itemVisualPrefab;
  Ref<SpriteByKeyImage> iconTemplate;
  Ref<Material> lockMaterial;
  RankBadge detailBadge;
  float nextPeriodicRefresh = 0, nextActionAllowed = 0;
  bool hasEntries = false, scrollResetPending = false;
};

}  // namespace game
