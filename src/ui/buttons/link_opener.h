#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Opens the web address when its entity is clicked.
struct LinkComponent : PlainComponent, SharedMarker {
  std::string Url;
  FIELDS(PlainComponent, Url)
};

/// Opens a web address when the button on the same object is clicked.
class LinkButton : public Behaviour {
 public:
  std::string DefaultUrl;
  FIELDS(Behaviour, DefaultUrl)

  std::string Url;

  void Open();

  void Awake() override;
};

}  // namespace game
