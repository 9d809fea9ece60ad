#pragma once

#include "framework/framework.h"
#include "platform/ui/event_handlers.h"

namespace platform {
class Texture;
}

namespace game {

enum class CursorKind { Button = 0, Special = 1 };
NAMES(CursorKind, Button, Special)

/// The game's own mouse pointers.
struct CursorSkin {
  static void Register(CursorKind kind, const Ref<Texture>& texture, const Vector2& hotspot);
  static void SetDefault(const Ref<Texture>& texture, const Vector2& hotspot);
  static void Set(CursorKind kind);  // changes nothing for a kind without a texture
  static void Reset();
  static void Clear();
};

class CursorSkinSetup : public Behaviour {
 public:
  Ref<Texture> DefaultTexture, ButtonTexture, SpecialTexture;
  Vector2 DefaultHotspot, ButtonHotspot, SpecialHotspot;
  FIELDS(Behaviour, DefaultTexture, ButtonTexture, SpecialTexture, DefaultHotspot, ButtonHotspot, SpecialHotspot)
  static Ref<CursorSkinSetup> Build(GameObject& object);  // with arrows in the colours of the screens
  void Start() override;
};

/// Changes the pointer while it is over its object; over a button only while that can be pressed.
class HoverCursor : public Behaviour, public IPointerEnterHandler, public IPointerExitHandler {
 public:
  CursorKind Kind = CursorKind::Button;
  FIELDS(Behaviour, Kind)

  static PerRun<Ref<HoverCursor>> Owner;  // who changed it last
  void OnPointerEnter(PointerEventData* data) override;
  void OnPointerExit(PointerEventData* data) override;
  void OnDisable() override;

 private:
  bool CanBeClicked() const;
};

}  // namespace game
