#pragma once

#include "ui/dropdowns/option_list.h"

namespace platform {
class Text;
}

namespace game {

/// Shows the options of the IOptionList on the same object. Creates only as many rows as fit into the viewport.
class OptionListView : public Behaviour, public Receives<RowSelected> {
 public:
  Ref<VirtualListRow> RowPrefab;
  Ref<GameObject> RowContentPrefab;  // needs an IListRowContent
  int RowHeight = 28, Spacing = 2;
  Ref<RectTransform> Viewport;
  FIELDS(Behaviour, RowPrefab, RowContentPrefab, RowHeight, Spacing, Viewport)

  /// Adds an option list to the content of a scroll view. Rows show texts unless `rowContent` is given. To use a model
  /// other than OptionListModel, add the model to the content first.
  static Ref<OptionListView> Build(GameObject& scrollView, const Ref<GameObject>& rowContent = {});

  const std::vector<Ref<VirtualListRow>>& Rows() const { return rows; }
  void Refresh();
  void ScrollToSelected();
  void OnModelChanged();
  void OnRowSelected(const Ref<VirtualListRow>& row);

  void On(const RowSelected& message) override { OnRowSelected(message.Row); }
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void Update() override { Refresh(); }

 private:
  int Pitch() const { return RowHeight + Spacing; }
  int OptionCount() const { return static_cast<int>(model->Options().size()); }
  void ResizeContent();
  void CreateRows();
  void UpdateRows();

  Ref<IOptionList> model;
  std::vector<Ref<VirtualListRow>> rows;
  Ref<RectTransform> content;
  int visibleRowCount = 0;
  Ref<VirtualListRow> selectedRow;
  Boxed scrolledTo;  // option to which the list has scrolled last
};

/// Shows an option that is a text.
class TextOptionRow : public Behaviour, public IListRowContent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  static Ref<GameObject> Prefab();

  void SetData(const Boxed& option) override;  // throws InvalidCastError if the option is not a string
  void OnSelected() override {}
};

/// Shows the chosen option on a button. A click opens the list of all options.
class DropdownPopup : public Behaviour,
                      public Receives<RowSelected>,
                      public IPointerEnterHandler,
                      public IPointerExitHandler,
                      public IPointerDownHandler {
 public:
  Ref<Text> Label;
  Ref<OptionListModel> Model;
  float MaxHeight = 300;
  FIELDS(Behaviour, Label, Model, MaxHeight)
  EngineEvent<Ref<VirtualListRow>> ChosenCallback;

  /// Makes the object a dropdown of the class T. Set the size of the object first.
  template <class T = DropdownPopup>
  static Ref<T> Build(GameObject& object, const Ref<GameObject>& rowContent = {}) {
    auto dropdown = object.AddComponent<T>();
    dropdown->BuildParts(rowContent);
    return dropdown;
  }

  bool IsOpen() const { return isOpen; }
  void SetOpen(bool open);
  void ToggleOpen() { SetOpen(!isOpen); }

  const Boxed& SelectedOption() const { return Model->Selected(); }
  void SetSelectedOption(const Boxed& option);
  int SelectedIndex() const { return Model->IndexOf(Model->Selected()); }
  void SetSelectedIndex(int index) { SetSelectedOption(At(Model->Options(), index)); }

  virtual void OnRowSelected(const Ref<VirtualListRow>& row);

  void On(const RowSelected& message) override { OnRowSelected(message.Row); }
  void OnPointerEnter(PointerEventData*) override { pointerInside = true; }
  void OnPointerExit(PointerEventData*) override { pointerInside = false; }
  void OnPointerDown(PointerEventData*) override { pressedThisFrame = true; }
  void Awake() override;
  void Update() override;
  void OnDisable() override;

 private:
  void BuildParts(const Ref<GameObject>& rowContent);
  void FitPopup();
  bool HaveKeysLeft() const;

  Ref<RectTransform> content, popup;
  bool isOpen = false, pointerInside = false, pressedThisFrame = false;
};

/// Lets the player choose one of several texts.
class OptionDropdown : public DropdownPopup {
 public:
  FIELDS(DropdownPopup)

  void Setup(const std::vector<std::string>& options, int index);  // throws IndexError
  void OnRowSelected(const Ref<VirtualListRow>& row) override;
};

}  // namespace game
