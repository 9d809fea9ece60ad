#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

// Data of an entity that its row shows.

struct RowKeyComponent : PlainComponent, SharedMarker {
  std::int64_t Key = 0;  // number of the row; rows are sorted by this key
  FIELDS(PlainComponent, Key)
};
struct RowNameComponent : PlainComponent, SharedMarker {
  std::string Name;
  FIELDS(PlainComponent, Name)
};
struct RowIconComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
struct RowCountComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;  // percent
  bool Flag = false;
  FIELDS(PlainComponent, Count, Flag)
};
struct RowDetailComponent : PlainComponent, SharedMarker {
  std::string Unit;
  std::int32_t Value = 0;
  FIELDS(PlainComponent, Unit, Value)
};

/// On a part of a row: refers to the component that the part belongs to.
class RowAnchor : public Behaviour {
 public:
  int Mode = 0;
  Ref<Component> Target;
  FIELDS(Behaviour, Mode, Target)
};

class EntityRowView : public Behaviour {
 public:
  Ref<Text> NameText, NumberText;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> DetailText;
  Ref<GameObject> FlagPart, CountBadge;
  Ref<Text> CountText;
  FIELDS(Behaviour, NameText, NumberText, Icon, DetailText, FlagPart, CountBadge, CountText)

  std::shared_ptr<IEntity> Entity;

  void SetNumber(std::int64_t number);
  void SetCount(int count);
  void SetEntity(IEntity& entity) { Entity = entity.Share(); }
  static void PrepareChild(const Ref<Component>& component);
};

class RowListComponent : public Behaviour, public IComponent {
 public:
  Ref<GameObject> RowPrefab;
  Ref<Transform> Container;
  FIELDS(Behaviour, RowPrefab, Container)
};

/// Shows the key of the selected row.
class RowKeyLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

/// Shows the first panel of the AnimatedPanelGroup on a child object whenever the entity appears.
class RowPagesReset : public Behaviour, public IComponent {};

Ref<GameObject> EntityRowListPrefab();

}  // namespace game
