#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/graphics/drawing.h"

namespace platform {
class Graphic;
class Image;
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;
class ValueLabel;

/// On a participant of a competition, or on a club.
struct ParticipantInfoComponent : PlainComponent, SharedMarker {
  std::string IconKey, ColourHtml, Name;
  FIELDS(PlainComponent, IconKey, ColourHtml, Name)

  Color Colour(const Color& fallback = {0, 0, 0, 0}) const;
};

/// On a competition.
struct ScoresComponent : PlainComponent, SharedMarker {
  std::int64_t Total = 0;
  OrderedMap<EntityId, std::int64_t> Scores;  // by participant
  FIELDS(PlainComponent, Total, Scores)
};
struct ScoresChangedEvent : EcsEvent, SharedMarker {};

/// On the competition and on the user: the participant that the user belongs to.
struct OwnParticipantLink : PlainComponent, SharedMarker {
  EntityId Participant = 0;
  FIELDS(PlainComponent, Participant)
};

class RankedRow : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> NameLabel, ValueLabel;
  Ref<GameObject> Highlight;
  Ref<Image> Bar;  // full for the highest score
  FIELDS(Behaviour, Icon, NameLabel, ValueLabel, Highlight, Bar)
  std::int64_t Value = 0;

  void SetValue(std::int64_t value);
};

/// Lists participants by score, the highest first.
class RankedRowList : public Behaviour, public IComponent {
 public:
  Ref<GameObject> RowPrefab, Container;
  Ref<Text> Headline;
  FIELDS(Behaviour, RowPrefab, Container, Headline)
  OrderedMap<EntityId, Ref<RankedRow>> Rows;

  static Ref<RankedRowList> Build(GameObject& object);  // also gives the object an entity
  void SetHeadline(std::int64_t total);
  void SetRow(EntityId key, const ParticipantInfoComponent& info, std::int64_t value);
  void KeepOnly(const OrderedMap<EntityId, std::int64_t>& scores);
  void Clear();
  void Highlight(EntityId key);  // 0 highlights no row
};

/// Graphics that get the colour of the user's participant.
struct ColourTargets : Behaviour, IComponent {
  std::vector<Ref<Graphic>> Graphics;
  Color DefaultColour = Color::White;
  FIELDS(Behaviour, Graphics, DefaultColour)
};

}  // namespace game
