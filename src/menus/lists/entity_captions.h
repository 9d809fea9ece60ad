#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Sources for the caption of an entity.

struct CaptionSourceComponent : PlainComponent, SharedMarker {
  std::string Text;  // used unchanged
  FIELDS(PlainComponent, Text)
};
struct CaptionFormatComponent : PlainComponent, SharedMarker {
  std::string Format;  // has a placeholder for the entity's number, text or argument
  FIELDS(PlainComponent, Format)
};
struct CaptionNumberComponent : PlainComponent, SharedMarker {
  std::int64_t Number = 0;
  FIELDS(PlainComponent, Number)
};
struct CaptionArgumentComponent : PlainComponent, SharedMarker {
  std::string Argument;
  FIELDS(PlainComponent, Argument)
};
struct CaptionTemplateComponent : PlainComponent, SharedMarker {
  std::string Text;  // a format without arguments
  FIELDS(PlainComponent, Text)
};

}  // namespace game
