#include "ui/looks/cursor_skin.h"

#include "framework/needs/log.h"
#include "platform/graphics/texture.h"
#include "platform/machine/cursor.h"
#include "ui/building/ui_ext.h"

namespace game {
namespace {

struct CursorEntry {
  Ref<platform::Texture> Texture;
  Vector2 Hotspot;
};
PerRun<OrderedMap<CursorKind, CursorEntry>> cursors;
PerRun<CursorEntry> defaultCursor;

}  // namespace

PerRun<Ref<HoverCursor>> HoverCursor::Owner;

void CursorSkin::Register(CursorKind kind, const Ref<Texture>& texture, const Vector2& hotspot) {
  if (!texture) return Log::LoggerOf<CursorSkin>().Error(FormatText("no texture for the cursor {0}", kind));
  (*cursors)[kind] = {texture, hotspot};
}

void CursorSkin::SetDefault(const Ref<Texture>& texture, const Vector2& hotspot) {
  defaultCursor = texture ? CursorEntry{texture, hotspot} : CursorEntry();
  if (!texture) Log::LoggerOf<CursorSkin>().Error("no texture for the ordinary cursor");
}

void CursorSkin::Set(CursorKind kind) {
  if (auto* entry = cursors->Find(kind)) Cursor::SetCursor(entry->Texture, entry->Hotspot);
}
void CursorSkin::Reset() { Cursor::SetCursor(defaultCursor->Texture, defaultCursor->Hotspot); }
void CursorSkin::Clear() {
  cursors->clear();
  defaultCursor = CursorEntry();
}

void CursorSkinSetup::Start() {
  CursorSkin::SetDefault(DefaultTexture, DefaultHotspot);
  CursorSkin::Register(CursorKind::Button, ButtonTexture, ButtonHotspot);
  CursorSkin::Register(CursorKind::Special, SpecialTexture, SpecialHotspot);
  CursorSkin::Reset();
}

void HoverCursor::OnPointerEnter(PointerEventData*) {
  if (Kind == CursorKind::Button && !UiExt::IsButtonInteractable(*this)) return;
  CursorSkin::Set(Kind);
  Owner = Ref<HoverCursor>(this);
}
void HoverCursor::OnPointerExit(PointerEventData*) { CursorSkin::Reset(); }
void HoverCursor::OnDisable() {
  if (*Owner == this) Owner = nullptr;
  CursorSkin::Reset();
}

}  // namespace game
