#pragma once

#include "framework/framework.h"

namespace game {

class IEntity;
class IEntityInternal;

/// Marks a class as a component. A behaviour becomes a component by also deriving from this class. In comments of
/// components, `On X` names the entity that has the component.
struct IComponent {
  virtual ~IComponent() = default;
};

/// Base of components that only hold data: `struct HornComponent : PlainComponent { float Pitch; FIELDS(PlainComponent,
/// Pitch) };`
struct PlainComponent : Described, IComponent {};

// Interfaces for components that react to changes of their entity.
struct IAttachHook {
  virtual void OnAttach(IEntity& entity) = 0;  // called before the component is stored
 protected:
  ~IAttachHook() = default;
};
struct IReplaceHook {
  virtual void OnReplace(IEntity& entity) = 0;  // called on the new component
 protected:
  ~IReplaceHook() = default;
};
struct IDetachHook {
  virtual void OnDetach(IEntity& entity) = 0;  // called after the component was removed from the store
 protected:
  ~IDetachHook() = default;
};

// Markers are empty base classes. Derived components inherit them.
struct TolerantComponentMarker {};  // no error if it is added twice, or if the server removes it while it is missing
struct CleanupSkipMarker {};        // does not trigger removal handlers when an entity is deleted

/// Base of components that know their entity and can report changes of their fields.
class EcsComponent : public PlainComponent, public IAttachHook, public IReplaceHook, public IDetachHook {
 public:
  IEntityInternal* Owner = nullptr;

  void NotifyChanged();  // notifies the component listeners, which inform the server

  void OnAttach(IEntity& entity) override;
  void OnReplace(IEntity& entity) override;
  void OnDetach(IEntity& entity) override;
  // Ignored if another entity owns the component now, because copied entities share components.
  void Forget(const IEntity& deleted);
};

/// On every entity that is registered with its engine.
struct EntityRegisteredComponent : PlainComponent {};

/// On entities whose components the server must not see. Stays on the entity until the end of its deletion.
struct LocalOnlyComponent : PlainComponent, TolerantComponentMarker, CleanupSkipMarker {};

}  // namespace game
