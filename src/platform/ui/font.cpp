/*
 * Creates fonts on request and holds the event for rebuilt font textures.
 */
#include "platform/ui/font.h"

#include <map>

#include "platform/core/per_run.h"

namespace platform {

Ref<Font> Font::FromSystem(const std::string& name) {
  static PerRun<std::map<std::string, Ref<Font>>> fonts;
  // A new name inserts a null entry; filling it through the reference makes later calls return the
  // same font.
  Ref<Font>& font = (*fonts)[name];
  if (!font) {
    font = New<Font>();
    font->SetName(name);
  }
  return font;
}

EngineEvent<Ref<Font>>& Font::TextureRebuilt() {
  static PerRun<EngineEvent<Ref<Font>>> event;
  return event;
}

}  // namespace platform
