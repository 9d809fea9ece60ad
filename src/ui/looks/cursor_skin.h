#pragma once

#include "framework/framework.h"
#include "platform/ui/event_handlers.h"

namespace platform {
class Texture;
}

namespace game {

enum class CursorKind { Button = 0, Special = 1 };
NAMES(CursorKind, Button, Special)

/// Sets the mouse cursor.
struct CursorSkin {
  static void Register(CursorKind kind, const Ref<Texture>& texture, const Vector2& hotspot);
  static void SetDefault(const Ref<Texture>& texture, const Vector2& hotspot);
  static void Set(CursorKind kind);  // does nothing if the kind has no texture
  static void Reset();
  static void Clear();
};

class CursorSkinSetup : public Behaviour {
 public:
  Ref<Texture> DefaultTexture, ButtonTexture, SpecialTexture;
  Vector2 DefaultHotspot, ButtonHotspot, SpecialHotspot;
  FIELDS(Behaviour, DefaultTexture, ButtonTexture, SpecialTexture, DefaultHotspot, ButtonHotspot, SpecialHotspot)
  static Ref<CursorSkinSetup> Build(GameObject& object);  // draws arrow cursors in the colours of the menu
  void Start() override;
};

/// Changes the cursor while the mouse is over this object. Disabled buttons keep the default cursor.
class HoverCursor : public Behaviour, public IPointerEnterHandler, public IPointerExitHandler {
 public:
  CursorKind Kind = CursorKind::Button;
  FIELDS(Behaviour, Kind)

  static PerRun<Ref<HoverCursor>> Owner;  // last object that has changed the cursor
  void OnPointerEnter(PointerEventData* data) override;
  void OnPointerExit(PointerEventData* data) override;
  void OnDisable() override;

 private:
  bool CanBeClicked() const;
};

}  // namespace game
