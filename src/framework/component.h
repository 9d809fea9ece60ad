#pragma once

#include "framework/framework.h"

namespace game {

class IEntity;
class IEntityInternal;

/// Marks a class as a component. A behaviour becomes one by deriving from this as well.
struct IComponent {
  virtual ~IComponent() = default;
};

/// Base of components that only hold data: `struct HornComponent : PlainComponent { float Pitch; FIELDS(PlainComponent,
/// Pitch) };`
struct PlainComponent : Described, IComponent {};

// What a component may want to hear of its entity.
struct IAttachHook {
  virtual void OnAttach(IEntity& entity) = 0;  // before it is stored
 protected:
  ~IAttachHook() = default;
};
struct IReplaceHook {
  virtual void OnReplace(IEntity& entity) = 0;  // on the new one
 protected:
  ~IReplaceHook() = default;
};
struct IDetachHook {
  virtual void OnDetach(IEntity& entity) = 0;  // after it left the store
 protected:
  ~IDetachHook() = default;
};

// Markers are empty base classes; a derived component has those of its bases.
struct TolerantComponentMarker {};  // adding a second one, or removing an absent one, does nothing
struct CleanupSkipMarker {};        // never chosen to trigger removal handlers

/// A component that knows its entity and can report that its fields were written.
class EcsComponent : public PlainComponent, public IAttachHook, public IReplaceHook, public IDetachHook {
 public:
  IEntityInternal* Owner = nullptr;

  void NotifyChanged();  // tells the component listeners, and so the server

  void OnAttach(IEntity& entity) override;
  void OnReplace(IEntity& entity) override;
  void OnDetach(IEntity& entity) override;
  void Forget(const IEntity& deleted);  // it may sit in a copy as well, and report changes there
};

/// On every entity that is registered with its engine.
struct EntityRegisteredComponent : PlainComponent {};

/// Keeps all component traffic of its entity away from the server; the clean-up before a deletion leaves it alone.
struct LocalOnlyComponent : PlainComponent, TolerantComponentMarker, CleanupSkipMarker {};

}  // namespace game
