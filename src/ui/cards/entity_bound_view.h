#pragma once

#include "framework/entity.h"
#include "ui/text/localization.h"

namespace game {

class ValueBadge;

/// A card that a carousel can place.
struct ICarouselItem {
  virtual int SortKey() const = 0;
  virtual bool IsFeatured() const = 0;  // it wants the wide first column
  virtual bool IsCompact() const = 0;   // it fits beside a featured card
  virtual void PlaceIn(const Ref<Transform>& column) = 0;

 protected:
  ~ICarouselItem() = default;
};

/// Base of the store's cards, each of which shows one entity.
class EntityBoundView : public LabelBehaviourBase, public ICarouselItem {
 public:
  Ref<ValueBadge> Badge;
  int SortOrder = 100;
  bool Featured = false, Compact = true;
  FIELDS(LabelBehaviourBase, Badge, SortOrder, Featured, Compact)
  std::shared_ptr<IEntity> Entity;
  bool HasBadge = false;
  float Value = Mathf::Infinity;  // when the offer ends, as `GameTime` has it

  void SetEntity(std::shared_ptr<IEntity> entity);
  void ShowValue();
  void RequestData();  // tells the entity that its card was chosen
  virtual void AttachTo(const Ref<Transform>& parent) { GetTransform()->SetParent(parent, false); }

  int SortKey() const override { return SortOrder; }
  bool IsFeatured() const override { return Featured; }
  bool IsCompact() const override { return Compact; }
  void PlaceIn(const Ref<Transform>& column) override { AttachTo(column); }

 protected:
  virtual void OnEntityChanged(const std::shared_ptr<IEntity>& entity) {}
};

}  // namespace game
