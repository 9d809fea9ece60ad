/*
 * Stands in as the entity for events that concern no real entity. Create makes the object and Send
 * schedules an event on it. The two listing functions return empty lists, so that code describing
 * an entity still works, while access to a single component throws.
 */
#pragma once

#include "framework/entities/entity_internal.h"

namespace game {

/// Target of events that do not belong to an entity. It has no components and matches only the plain Node.
class SystemTarget final : public IEntityInternal {
 public:
  // Every system target has this id, so DebugText and EntityDump recognise one by its id and need
  // no cast.
  static constexpr EntityId SharedId = -1;

  // Uses new because std::make_shared cannot reach the private constructor.
  static std::shared_ptr<SystemTarget> Create() { return std::shared_ptr<SystemTarget>(new SystemTarget); }

  // Returns the event it was given, so a caller can schedule it and go on using it in one
  // expression.
  template <class E>
  static E& Send(IEntity& target, E& event) {
    return target.ScheduleEvent(event), event;
  }

  // Must not throw: DetailText calls it and gives "system target (-1) []".
  NodeDescription::Types ComponentTypes() const override { return {}; }
  std::vector<std::shared_ptr<IComponent>> Components() const override { return {}; }
  IComponent* TryGetComponent(const ClassInfo& type) const override;

  // All functions for components throw NotSupportedError.
  std::shared_ptr<IComponent> CreateNewComponent(const ClassInfo& type, MakeComponent make) override;
  void AddComponent(std::shared_ptr<IComponent> component) override;
  void ReplaceComponent(std::shared_ptr<IComponent> component) override;
  std::shared_ptr<IComponent> ShareComponent(const ClassInfo& type) const override;
  bool HasComponent(const ClassInfo& type) const override;
  void RemoveComponent(const ClassInfo& type) override;
  void Reset() override;
  void Delete() override;
  void AddComponentInternal(std::shared_ptr<IComponent> component) override;
  void OnComponentChanged(const ClassInfo& type) override;
  void AddListener(IEntityListener& listener) override;
  void RemoveListener(IEntityListener& listener) override;
  IComponent& AddSharedComponent(std::shared_ptr<IComponent> component) override;
  std::shared_ptr<IComponent> RemoveSharedComponent(const ClassInfo& type) override;

 private:
  SystemTarget();
};

}  // namespace game
