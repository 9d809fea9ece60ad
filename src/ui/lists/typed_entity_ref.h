#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace game {

/// Refers to a screen by its type, together with the entity that the screen shows.
struct TypedEntityRef {
  TypedEntityRef(const ClassInfo& type, int kind) : Type(&type), Kind(kind) {}
  const ClassInfo* Type;
  std::shared_ptr<IEntity> Entity;
  bool Owned = false;  // the entity was created for this screen
  int Kind;            // direction of the screen's animation; 0 and 1 are opposite, and so are 2 and 3

  void Release() const;                    // deletes an owned entity
  TypedEntityRef& OppositeKind(int kind);  // changes `Kind` to the direction opposite to `kind`
  std::string ToText() const;
};

/// Asks the navigator to open a screen.
struct TypedEntityRefHolder : EcsEvent {
  TypedEntityRefHolder(const ClassInfo& type, int kind) : Ref(type, kind) {}
  TypedEntityRef Ref;

  void Bind(std::shared_ptr<IEntity> entity, bool owned) {
    Ref.Entity = std::move(entity);
    Ref.Owned = owned;
  }
};

template <class Type, int Kind>
  requires(Kind >= 0 && Kind <= 4)
struct TypedEntityRefOf : TypedEntityRefHolder {
  TypedEntityRefOf() : TypedEntityRefHolder(ClassOf<Type>(), Kind) {}
};

}  // namespace game
