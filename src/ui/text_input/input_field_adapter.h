#pragma once

#include "framework/scene/behaviour_events.h"
#include "ui/text_input/input_text_transformer.h"

namespace platform {
class Animator;
class InputField;
class MeshInputField;
class Text;
}  // namespace platform

namespace game {

/// Gives InputField and MeshInputField the same functions and a line for hints. Sends changes to the entity that is
/// bound to the adapter, or else to the nearest entity above.
class InputFieldAdapter : public EntityBoundBehaviour, public IComponent {
 public:
  static constexpr std::string_view HintFlag = "Hint";

  Ref<Animator> HintAnimator;
  std::string HintText;
  Ref<platform::Text> LegacyHintLabel, TmpHintLabel;
  FIELDS(EntityBoundBehaviour, HintAnimator, HintText, LegacyHintLabel, TmpHintLabel)

  /// Makes the object an input field. The field's entity exists while the field is visible.
  static Ref<InputFieldAdapter> Build(GameObject& object, std::string_view placeholderKey = {});

  virtual Ref<InputField> LegacyField();
  virtual Ref<MeshInputField> TmpField();
  bool UsesLegacyField() { return static_cast<bool>(LegacyField()); }
  Ref<InputField> Field();  // the input field in use
  Ref<GameObject> FieldObject();

  std::string Text();
  void SetText(std::string_view text);
  void SetHint(std::string_view text);             // an empty text hides the line
  bool SetPlaceholderText(std::string_view text);  // returns false if the field has no placeholder
  void FocusNextFrame(std::function<void()> then = {});

  void OnTextChanged(const std::string& text);
  void OnEditEnded(const std::string& text);
  void OnTextProduced(const std::string& first, const std::string& second) { OnTextChanged(Produce(first, second)); }

  void Awake() override;

 protected:
  virtual std::string Produce(const std::string& first, const std::string& second) { return Text(); }

 private:
  void Initialise();
  void Subscribe();
  void TakeOverPlaceholder();
  Routine Focus(std::function<void()> then);
  void Tell(EcsEvent&& event);

  Ref<InputField> legacyField;
  Ref<MeshInputField> tmpField;
  Ref<platform::Text> placeholder;
};

/// Moves an input field up or down by changing its pivot.
class PivotNudge : public Behaviour {
 public:
  Ref<InputFieldAdapter> Adapter;
  float PivotOffsetY = 0;
  FIELDS(Behaviour, Adapter, PivotOffsetY)
  void Start() override;
};
using TmpInputTextTransformer = InputTextTransformer;  // also rewrites the text of a MeshInputField

}  // namespace game
