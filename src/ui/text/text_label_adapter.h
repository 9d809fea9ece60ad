#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/core/color.h"
#include "platform/core/engine_event.h"
#include "platform/ui/mesh_text.h"

namespace platform {
class MeshText;
class Text;
}  // namespace platform

namespace game {

/// One text, whichever of the two text components shows it.
class TextLabelAdapter : public Behaviour {
 public:
  Ref<platform::Text> Primary;  // counts when both are set
  Ref<MeshText> Tmp;
  FIELDS(Behaviour, Primary, Tmp)

  EngineEvent<> OnTextChanged;

  std::string Text() const;
  void SetText(std::string_view text);
  platform::Color Color() const;
  void SetColor(const platform::Color& color);
  int TmpOption() const;  // the page of the mesh text; 0 and a warning without one
  void SetTmpOption(int value);
  void ClearTmpText();
  void ClearListeners() { OnTextChanged.RemoveAllListeners(); }
  void OnDestroy() override { ClearListeners(); }

 private:
  Ref<platform::Text> Label() const;
};

}  // namespace game
