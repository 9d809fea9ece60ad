#pragma once

#include "framework/entity.h"
#include "ui/text/localization.h"

namespace game {

class ValueBadge;

/// Implemented by cards that a carousel can place.
struct ICarouselItem {
  virtual int SortKey() const = 0;
  virtual bool IsFeatured() const = 0;  // placed in the wide first column
  virtual bool IsCompact() const = 0;   // fits next to a featured card
  virtual void PlaceIn(const Ref<Transform>& column) = 0;

 protected:
  ~ICarouselItem() = default;
};

/// Base class for cards of the store. Each card shows one entity.
class EntityBoundView : public LabelBehaviourBase, public ICarouselItem {
 public:
  Ref<ValueBadge> Badge;
  int SortOrder = 100;
  bool Featured = false, Compact = true;
  FIELDS(LabelBehaviourBase, Badge, SortOrder, Featured, Compact)
  std::shared_ptr<IEntity> Entity;
  bool HasBadge = false;
  float Value = Mathf::Infinity;  // end of the offer, in seconds of `GameTime`

  void SetEntity(std::shared_ptr<IEntity> entity);
  void ShowValue();
  void RequestData();  // marks the entity as selected and sends it a RowSelectedEvent
  virtual void AttachTo(const Ref<Transform>& parent) { GetTransform()->SetParent(parent, false); }

  int SortKey() const override { return SortOrder; }
  bool IsFeatured() const override { return Featured; }
  bool IsCompact() const override { return Compact; }
  void PlaceIn(const Ref<Transform>& column) override { AttachTo(column); }

 protected:
  virtual void OnEntityChanged(const std::shared_ptr<IEntity>& entity) {}
};

}  // namespace game
