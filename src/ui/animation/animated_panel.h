#pragma once

namespace game {

/// The panel on this object has begun to hide.
struct PanelHidden {};

/// A page that its animator brings in and takes away.
class AnimatedPanel : public Behaviour {
 public:
  struct IContent {
    virtual void Refresh() = 0;  // with every showing

   protected:
    ~IContent() = default;
  };
  Ref<IContent> Content;  // may be none
  bool Visible = false;
  FIELDS(Behaviour, Content, Visible)

  virtual void Show();
  virtual void Hide();
  virtual void PrepareShow();
  void OnEnable() override;
};

/// Shows one of the panels below its object.
class AnimatedPanelGroup : public Behaviour {
 public:
  FIELDS(Behaviour)
  int CurrentIndex = 0;
  virtual void ShowOnly(int index);  // IndexError
  void HideAll();

 private:
  std::vector<Ref<AnimatedPanel>> Panels() const { return GetComponentsInChildren<AnimatedPanel>(true); }
};

}  // namespace game
