#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// A click on its entity opens the address.
struct LinkComponent : PlainComponent, SharedMarker {
  std::string Url;
  FIELDS(PlainComponent, Url)
};

/// The button on its object opens an address.
class LinkButton : public Behaviour {
 public:
  std::string DefaultUrl;
  FIELDS(Behaviour, DefaultUrl)

  std::string Url;

  void Open();

  void Awake() override;
};

}  // namespace game
