#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace game {

/// An entity that was opened for a screen, with the type under which it was opened.
struct TypedEntityRef {
  TypedEntityRef(const ClassInfo& type, int kind) : Type(&type), Kind(kind) {}
  const ClassInfo* Type;
  std::shared_ptr<IEntity> Entity;
  bool Owned = false;  // it was made for the screen
  int Kind;            // how the screen comes in: 0 and 1 mirror each other, as do 2 and 3

  void Release() const;                    // deletes an owned entity
  TypedEntityRef& OppositeKind(int kind);  // takes on the mirror of that kind, if it has one
  std::string ToText() const;
};

/// Carries a reference to whoever opens screens.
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
