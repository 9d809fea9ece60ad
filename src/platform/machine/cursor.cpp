/*
 * Keeps the cursor's picture and hotspot for the current run; SetCursor replaces both together, so
 * they always match.
 */
#include "platform/machine/cursor.h"

namespace platform {
namespace {

struct CursorPicture {
  Ref<Object> Texture;
  Vector2 Hotspot;
};
PerRun<CursorPicture> picture;

}  // namespace

void Cursor::SetCursor(const Ref<Object>& texture, Vector2 hotspot) { picture = {texture, hotspot}; }
Ref<Object> Cursor::Texture() { return picture->Texture; }
Vector2 Cursor::Hotspot() { return picture->Hotspot; }

}  // namespace platform
