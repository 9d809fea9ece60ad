#pragma once

#include "framework/framework.h"

namespace game {

/// Sent to the behaviours on a panel's object when the panel starts to hide.
struct PanelHidden {};

/// Fades a page in and out with the animator on the same object.
class AnimatedPanel : public Behaviour {
 public:
  struct IContent {
    virtual void Refresh() = 0;  // called each time the panel is shown

   protected:
    ~IContent() = default;
  };
  Ref<IContent> Content;  // optional
  bool Visible = false;
  FIELDS(Behaviour, Content, Visible)

  virtual void Show();
  virtual void Hide();
  virtual void PrepareShow();
  void OnEnable() override;
};

/// Shows one of the panels below its object and hides the others.
class AnimatedPanelGroup : public Behaviour {
 public:
  FIELDS(Behaviour)
  int CurrentIndex = 0;
  virtual void ShowOnly(int index);  // throws IndexError
  void HideAll();

 private:
  std::vector<Ref<AnimatedPanel>> Panels() const { return GetComponentsInChildren<AnimatedPanel>(true); }
};

}  // namespace game
