#pragma once

#include "framework/framework.h"

namespace platform {
class Camera;
class MeshText;
}  // namespace platform

namespace game {

/// Underlines the link under the pointer, and opens the link with a click. Needs a MeshText on the same object.
class HyperlinkText : public Behaviour {
 public:
  FIELDS(Behaviour)
  int HoveredLink = -1;

  static std::string Wrap(const std::string& markup) { return "<u>" + markup + "</u>"; }

  void Start() override;
  void LateUpdate() override;
  void OnDisable() override { MoveHover(-1); }

 private:
  void MoveHover(int link);
  void HoverLink(int index);
  void UnhoverLink();

  Ref<MeshText> text;
  Ref<Camera> camera;
  std::string hoveredMarkup;
};

}  // namespace game
