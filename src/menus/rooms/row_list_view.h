#pragma once

#include "framework/entity.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/ui_behaviour.h"
#include "ui/text/localization.h"

namespace platform {
class Selectable;
class Text;
}  // namespace platform

namespace game {

class TeamMarkerView;

/// The row of a member, or a free place. While visible, the row is also a component of the member's entity.
class EntityStatusSlotView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Content, Placeholder;
  Ref<GameObject> CardPrefab;  // a popup about the member
  Ref<GameObject> Vehicle;     // the member's vehicle, below the name
  Ref<Text> TextA, TextB, TextC, TextD;
  Ref<GameObject> Icon;
  Ref<Text> Caption;
  LocalizedKey CaptionKeyFirst{"room.member.choosing"}, CaptionKeySecond{"room.member.ready"},
      CaptionKeyThird{"room.member.fighting"}, WatchingKey{"room.member.watching"};
  Color NormalColour = Color::Gray, AlertColour = Color::Green;
  Ref<Selectable> ActionButton;
  Ref<IComponent> Companion;      // optional; also added to the member's entity
  Ref<TeamMarkerView> Party;      // shows members of one party in one colour; also added to the member's entity
  Ref<Behaviour> HoverBehaviour;  // optional; disabled together with `ActionButton`
  FIELDS(Behaviour, Content, Placeholder, CardPrefab, Vehicle, TextA, TextB, TextC, TextD, Icon, Caption,
         CaptionKeyFirst, CaptionKeySecond, CaptionKeyThird, WatchingKey, NormalColour, AlertColour, ActionButton,
         Companion, Party, HoverBehaviour)
  std::shared_ptr<IEntity> Entity;
  bool Marked = false;  // the row shows the user
  bool ShowPlaceholder = true;
  Ref<GameObject> Card;

  static Ref<EntityStatusSlotView> Prefab(bool isOfOwnParty = false);  // returns an inactive row

  bool IsEmpty() const { return !Entity; }
  void Bind();
  void Release();
  void SetDisplayMode(bool showPlaceholder);
  void SetTexts(std::string_view secondName, std::int64_t secondId, std::string_view firstName, std::int64_t firstId);

  void ShowName();  // the member's own name or, if empty, the name of the member's player
  void RefreshCard();

  void ShowState();  // whether the member fights, is ready or will watch
  void ShowState(bool isFighting);
  void ShowDefault() { Marked ? ShowMarkedLook() : ShowCaption(CaptionKeyFirst, NormalColour); }
  void ShowMarkedLook();
  void ShowSecond() { ShowCaption(CaptionKeySecond, AlertColour); }
  void ShowThird() { ShowCaption(CaptionKeyThird, AlertColour); }

  void OnEnable() override { Bind(); }
  void OnDisable() override { Release(); }

 private:
  std::vector<Ref<IComponent>> Registrations();
  void BuildCard();
  void OpenMenu();
  void ShowCaption(const LocalizedKey& key, const Color& colour);
};

/// A list with a fixed number of rows: the members first, then free places.
class RowListView : public UIBehaviour {
 public:
  using Row = Ref<EntityStatusSlotView>;

  Ref<Selectable> AddButton;
  Ref<RectTransform> Footer;
  Row RowPrefab, AlternateRowPrefab;
  Ref<RectTransform> Content;
  Ref<Text> CounterText;
  bool ShowPlaceholders = true;
  int RowLimit = 20;
  FIELDS(UIBehaviour, AddButton, Footer, RowPrefab, AlternateRowPrefab, Content, CounterText, ShowPlaceholders,
         RowLimit)

  static Ref<RowListView> Build(GameObject& object);

  std::vector<Row> Rows() const { return Content->GetComponentsInChildren<EntityStatusSlotView>(true); }
  Row FindRow(const IEntity& member) const;
  int FilledCount() const;  // number of rows before the first empty one
  bool HasRoom() const;

  void AddRow(IEntity& member, bool marked, bool alternate);
  void RemoveRow(const IEntity& member);
  void Clear();

  void SetRowLimit(int limit);
  void SetDisplayMode(bool showPlaceholders);
  void SetAddButtonVisible(bool visible);
  void Refresh();
  void RefreshAndScrollToTop();
  void OnRectTransformDimensionsChange() override;

 private:
  Row CreateRow(std::shared_ptr<IEntity> member, bool marked, bool alternate);
  void TrimExcess();
  void FillPlaceholders();
  void UpdateContentHeight();
  void UpdateCounter();
  void PlaceFooter(bool canAdd);
  void SortByGroup();
};

}  // namespace game
