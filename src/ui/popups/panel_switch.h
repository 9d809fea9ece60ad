#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/node.h"
#include "ui/popups/popup_base.h"

namespace platform {
class CanvasGroup;
}  // namespace platform

namespace game {

/// Two objects of which one is shown.
class ObjectPair : public Behaviour, public IComponent {
 public:
  Ref<GameObject> First, Second;
  FIELDS(Behaviour, First, Second)

  void Set(bool showSecond);
};

class PairHider : public Behaviour {
 public:
  Ref<GameObject> First, Second;
  FIELDS(Behaviour, First, Second)

  void HideBoth();
};

/// Switches its object off when a mouse button is released anywhere.
class ClickAwayCloser : public Behaviour {
 public:
  bool Pinned = false;
  FIELDS(Behaviour, Pinned)

  void Pin() { Pinned = true; }
  void Unpin() { Pinned = false; }
  void Update() override;
};

class FadeGroup : public Behaviour {
 public:
  Ref<CanvasGroup> Group;
  FIELDS(Behaviour, Group)

  void SetVisible(bool visible);
};

/// Hides an element of a list without switching it off: it is transparent and takes no room.
struct CanvasFader {
  static void Show(const Component& element);
  static void Hide(const Component& element);
};

/// Opens without the four parts that its last use has switched on.
class ResettingPopup : public PopupBase {
 public:
  Ref<Component> PartA, PartB, PartC, PartD;
  FIELDS(PopupBase, PartA, PartB, PartC, PartD)

  void Close() override;
};

/// A place for copies of a prefab.
class PrefabSlot : public Behaviour {
 public:
  Ref<GameObject> Parent;
  Ref<Component> Prefab;
  FIELDS(Behaviour, Parent, Prefab)

  Ref<Component> Spawn();
};

}  // namespace game
