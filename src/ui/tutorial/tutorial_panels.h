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

// What the markers of a view of the scene are told.
struct StepMarkerPlaced {
  Ref<GameObject> Target;
};
struct StepMarkerEnded {};

/// The bubble with the text of a step. For a view of the scene it also fades the menu out and marks the vehicle's
/// parts.
class TutorialStepPanel : public Behaviour {
 public:
  static constexpr std::string_view SkipSwitch = "-skiptutorialsteps";  // of the command line

  Ref<TypewriterText> Typewriter;
  Ref<Button> ContinueButton;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> PageLabel;
  Ref<GameObject> NarrowLayoutObject, WideLayoutObject;
  Ref<Material> TintMaterial;
  int ViewCullingMask = 0;
  float CloseDelay = 1;  // seconds before a click counts
  FIELDS(Behaviour, Typewriter, ContinueButton, Icon, PageLabel, NarrowLayoutObject, WideLayoutObject, TintMaterial,
         ViewCullingMask, CloseDelay)
  std::function<void()> OnClosed;     // of the step; runs once
  std::function<void()> AfterClosed;  // of the overlay; likewise
  Ref<Camera> ViewCamera;
  std::vector<Ref<GameObject>> Markers;

  void SetStep(const std::shared_ptr<TutorialStepData>& data);
  void UpdateStep(const TutorialStepData& data);
  void Open();
  void Close();
  void ShowMenuInView(bool isShown) const;  // for who is asked something meanwhile
  void ClearClosedCallback() { OnClosed = nullptr; }
  bool ForgetEntity(const std::shared_ptr<IEntity>& entity);  // it knows of its end; false for that of another step
  [[nodiscard]] std::shared_ptr<IEntity> ReleaseStep();       // the step that is still to be told of its end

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

/// Lies over its target.
class TargetFrame : public Behaviour {
 public:
  FIELDS(Behaviour)
  Ref<RectTransform> Target;
  void Update() override;
};

/// Starts with a step, and can end it.
class StepCompletion : public Behaviour {
 public:
  float Delay = 0;  // seconds between Finish and hiding
  FIELDS(Behaviour, Delay)
  bool Done = false;
  std::shared_ptr<IEntity> Entity;

  void Begin(IEntity& step);
  virtual void Finish();
  void HideNow();
  void Complete();  // without the delay
  void OnClick() { Complete(); }
};

/// A message with its buttons. Its entity hears once how it ended: confirmed, or closed.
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

  void Show(std::shared_ptr<IEntity> entity, bool flag);  // with the flag it has a second page
  [[nodiscard]] std::shared_ptr<IEntity> Hide();          // the entity, unless it was confirmed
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
