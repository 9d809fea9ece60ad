/*
 * Keeps one cursor per kind plus a default, and switches between them as the pointer enters and
 * leaves objects. The setup component draws its arrows in code and registers them in `Start`;
 * until then `Set` finds no entry for a kind. Hovering objects share `Owner`, which lets an object
 * that is disabled tell whether the cursor is still its own to reset.
 */
#include "ui/looks/cursor_skin.h"

#include "framework/needs/log.h"
#include "platform/graphics/texture.h"
#include "platform/machine/cursor.h"
#include "platform/ui/selectable.h"
#include "ui/looks/ui_surface.h"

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
  if (!texture) return Log::LoggerOf<CursorSkin>().Error(FormatText("The cursor {0} has no texture", kind));
  (*cursors)[kind] = {texture, hotspot};
}

void CursorSkin::SetDefault(const Ref<Texture>& texture, const Vector2& hotspot) {
  // Unlike `Register`, a missing texture still replaces the earlier value, here with an empty
  // entry.
  defaultCursor = texture ? CursorEntry{texture, hotspot} : CursorEntry();
  if (!texture) Log::LoggerOf<CursorSkin>().Error("The default cursor has no texture");
}

void CursorSkin::Set(CursorKind kind) {
  if (auto* entry = cursors->Find(kind)) Cursor::SetCursor(entry->Texture, entry->Hotspot);
}
void CursorSkin::Reset() { Cursor::SetCursor(defaultCursor->Texture, defaultCursor->Hotspot); }
void CursorSkin::Clear() {
  cursors->clear();
  defaultCursor = CursorEntry();
}

// Computes each pixel from its signed distance to a polygon, which yields the fill, the rim and
// the soft edge without an image file. Outline coordinates count down from the top.
static Ref<Texture> Arrow(const Color& color) {
  constexpr int size = 32;
  constexpr float border = 1.5f;
  constexpr std::array<Vector2, 7> outline{{{2, 2}, {2, 23}, {7, 18.5f}, {11, 27}, {15, 25}, {11, 17}, {18, 17}}};
  std::vector<Color32> pixels;
  for (int y = size - 1; y >= 0; --y) {  // the first row of a texture is at the bottom
    for (int x = 0; x < size; ++x) {
      const Vector2 place(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
      float distance = size;  // distance to the outline; negative inside
      bool isInside = false;
      for (std::size_t i = 0; i < outline.size(); ++i) {
        const Vector2 from = outline[i], to = outline[(i + 1) % outline.size()], side = to - from, way = place - from;
        // Clamping keeps the nearest point on the edge itself, so beyond its ends the distance is
        // measured to a corner.
        const float along = Mathf::Clamp01((way.X * side.X + way.Y * side.Y) / (side.X * side.X + side.Y * side.Y));
        distance = std::min(distance, (way - side * along).Magnitude());
        // Each edge crossed by a ray from the pixel flips the flag, so an odd count means inside.
        // The horizontal edge at 17 fails the first test, which keeps `side.Y` from being zero in
        // the division.
        if ((from.Y > place.Y) != (to.Y > place.Y) && place.X < from.X + side.X * way.Y / side.Y) isInside = !isInside;
      }
      if (isInside) distance = -distance;
      // The fill is pure up to 1.5 pixels inside the outline and has turned into the rim colour at
      // 0.5 inside.
      Color shown = Color::Lerp(color, UiSurface::Ground, Mathf::Clamp01(distance + border));
      // Opaque up to 0.5 pixels outside, then fading: a distance of 1 gives alpha 0.5, and 1.5
      // gives 0.
      shown.A = Mathf::Clamp01(border - distance);
      pixels.push_back(Color32(shown));
    }
  }
  auto texture = New<Texture2D>(size, size);
  texture->SetPixels32(pixels);
  texture->Apply();
  return texture;
}

Ref<CursorSkinSetup> CursorSkinSetup::Build(GameObject& object) {
  auto setup = object.AddComponent<CursorSkinSetup>();
  setup->DefaultTexture = Arrow(UiSurface::Text);
  setup->ButtonTexture = Arrow(UiSurface::Main);
  setup->SpecialTexture = Arrow(UiSurface::Friend);
  // This is the first outline point, the arrow's tip, so both must change together.
  setup->DefaultHotspot = setup->ButtonHotspot = setup->SpecialHotspot = {2, 2};
  return setup;
}

void CursorSkinSetup::Start() {
  CursorSkin::SetDefault(DefaultTexture, DefaultHotspot);
  CursorSkin::Register(CursorKind::Button, ButtonTexture, ButtonHotspot);
  CursorSkin::Register(CursorKind::Special, SpecialTexture, SpecialHotspot);
  // Comes last because it shows the default that was set above.
  CursorSkin::Reset();
}

/// Whether a click has an effect. Cards and slots handle clicks without a Selectable.
bool HoverCursor::CanBeClicked() const {
  // A Selectable decides alone: while it is off, click handlers beside it do not count.
  const Ref<Selectable> control = GetComponent<Selectable>();
  if (control) return control->Enabled() && control->IsInteractable();
  return GetComponent<IPointerClickHandler>() || GetComponent<IPointerDownHandler>();
}

void HoverCursor::OnPointerEnter(PointerEventData*) {
  if (Kind == CursorKind::Button && !CanBeClicked()) return;
  CursorSkin::Set(Kind);
  Owner = Ref<HoverCursor>(this);
}
void HoverCursor::OnPointerExit(PointerEventData*) { CursorSkin::Reset(); }
void HoverCursor::OnDisable() {
  if (*Owner != this) return;  // another object has changed the cursor since then
  Owner = nullptr;
  CursorSkin::Reset();
}

}  // namespace game
