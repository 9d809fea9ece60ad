#pragma once

#include "ui/text/localization.h"
#include "ui/tutorial/tutorial_step_data.h"

namespace platform {
class Camera;
class CanvasGroup;
class Material;
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;
class TypewriterText;

// Sent to the markers of a view of the scene.
struct StepMarkerPlaced {
  Ref<GameObject> Target;
};
struct StepMarkerEnded {};

/// Shows the text of a step in a speech bubble. During a view of the scene, hides the menu and marks parts of the
/// vehicle.
class TutorialStepPanel : public Behaviour {
 public:
  static constexpr std::string_view SkipSwitch = "-skiptutorialsteps";  // option of the command line

  Ref<TypewriterText> Typewriter;
  Ref<Button> ContinueButton;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> PageLabel;
  Ref<GameObject> NarrowLayoutObject, WideLayoutObject;
  Ref<Material> TintMaterial;
  int ViewCullingMask = 0;
  float CloseDelay = 1;  // seconds until a click can close the panel
  FIELDS(Behaviour, Typewriter, ContinueButton, Icon, PageLabel, NarrowLayoutObject, WideLayoutObject, TintMaterial,
         ViewCullingMask, CloseDelay)
  std::function<void()> OnClosed;     // set by the step; called once
  std::function<void()> AfterClosed;  // set by the overlay; called once
  Ref<Camera> ViewCamera;
  std::vector<Ref<GameObject>> Markers;

  void SetStep(const std::shared_ptr<TutorialStepData>& data);
  void UpdateStep(const TutorialStepData& data);
  void Open();
  void Close();
  void ShowMenuInView(bool isShown) const;  // shows or hides the menu during a view of the scene
  void ClearClosedCallback() { OnClosed = nullptr; }
  bool ForgetEntity(const std::shared_ptr<IEntity>& entity);  // returns false if the panel shows another step
  [[nodiscard]] std::shared_ptr<IEntity> ReleaseStep();       // returns the step if it still needs an event for its end
  bool CanSkip() const;                                       // whether the key for leaving skips the step instead

  void Awake() override;
  void Update() override;

 private:
  void SetWideLayout(bool isWide);
  void BindStepButton();
  void UnbindStepButton();
  void Skip();
  void FollowAnchor();
  void Begin3DView();
  void End3DView();
  void Destroy3DView();
  void CreateMarkers(const std::vector<Ref<GameObject>>& targets);
  void ShowMarkers();

  std::shared_ptr<TutorialStepData> step;
  std::shared_ptr<IEntity> stepEntity;
  bool continueOnClick = false, isViewing = false;
  float savedViewValue = 0, savedUiAlpha = 0, elapsed = 0;
};
Ref<TutorialStepPanel> BuildTutorialStepPanel(GameObject& column, const Ref<Material>& tint);

/// Keeps its object in the place of its target, with the same size.
class TargetFrame : public Behaviour {
 public:
  FIELDS(Behaviour)
  Ref<RectTransform> Target;
  void Update() override;
};

/// Starts together with a step, and can end the step.
class StepCompletion : public Behaviour {
 public:
  float Delay = 0;  // seconds between Finish and hiding
  FIELDS(Behaviour, Delay)
  bool Done = false;
  std::shared_ptr<IEntity> Entity;

  void Begin(IEntity& step);
  virtual void Finish();
  void HideNow();
  void Complete();  // finishes without the delay
  void OnClick() { Complete(); }
};

/// Shows a message with buttons. Its entity gets one event at the end: confirmed or closed.
class MessagePanel : public Behaviour {
 public:
  Ref<TypewriterText> Typewriter;
  Ref<Button> CloseButton, MoreButton, AlternateButton, LaterButton, ConfirmButton;
  LocalizedKey CloseLabelKey{"tutorial.message.not_now"}, PlainCloseKey{"tutorial.message.close"};
  LocalizedKey FlaggedTextKey{"tutorial.message.flagged"}, PlainTextKey{"tutorial.message.plain"};
  LocalizedKey SecondPageKeyA{"tutorial.message.second_a"}, SecondPageKeyB{"tutorial.message.second_b"};
  LocalizedKey AlternateTextKey{"tutorial.message.alternate"};
  FIELDS(Behaviour, Typewriter, CloseButton, MoreButton, AlternateButton, LaterButton, ConfirmButton, CloseLabelKey,
         PlainCloseKey, FlaggedTextKey, PlainTextKey, SecondPageKeyA, SecondPageKeyB, AlternateTextKey)

  void Show(std::shared_ptr<IEntity> entity, bool flag);  // `flag` adds a second page
  [[nodiscard]] std::shared_ptr<IEntity> Hide();          // returns the entity, or null if the message was confirmed
  void OnClose();
  void OnMore();
  void OnAlternate();
  void OnConfirm();

 private:
  void Type(std::string_view text);

  std::shared_ptr<IEntity> pendingEntity;
  bool flagged = false;
};
Ref<MessagePanel> BuildMessagePanel(GameObject& column);

}  // namespace game
