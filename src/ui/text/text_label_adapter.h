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

/// Shows a text in either of two kinds of text components.
class TextLabelAdapter : public Behaviour {
 public:
  Ref<platform::Text> Primary;  // used even if `Tmp` is also set
  Ref<MeshText> Tmp;
  FIELDS(Behaviour, Primary, Tmp)

  EngineEvent<> OnTextChanged;

  std::string Text() const;
  void SetText(std::string_view text);
  platform::Color Color() const;
  void SetColor(const platform::Color& color);
  int TmpOption() const;  // page of the mesh text; without a mesh text, 0 and a warning in the log
  void SetTmpOption(int value);
  void ClearTmpText();
  void ClearListeners() { OnTextChanged.RemoveAllListeners(); }
  void OnDestroy() override { ClearListeners(); }

 private:
  Ref<platform::Text> Label() const;
};

}  // namespace game
