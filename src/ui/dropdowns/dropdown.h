#pragma once

#include "ui/dropdowns/option_list.h"

namespace platform {
class Text;
}

namespace game {

/// Shows the option list on its object, which is the content of a scroll view, in as few rows as cover the viewport.
class OptionListView : public Behaviour, public Receives<RowSelected> {
 public:
  Ref<VirtualListRow> RowPrefab;
  Ref<GameObject> RowContentPrefab;  // has an IListRowContent
  int RowHeight = 28, Spacing = 2;
  Ref<RectTransform> Viewport;
  FIELDS(Behaviour, RowPrefab, RowContentPrefab, RowHeight, Spacing, Viewport)

  /// Makes the content of a scroll view such a list; its rows show texts unless another content is given. A model of
  /// another kind is added to that object beforehand.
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
  Boxed scrolledTo;  // the last selected option: the list does not scroll to an option twice
};

/// The content of a row whose option is a text.
class TextOptionRow : public Behaviour, public IListRowContent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  static Ref<GameObject> Prefab();

  void SetData(const Boxed& option) override;  // InvalidCastError
  void OnSelected() override {}
};

/// A button that shows the chosen option, and opens a list of all of them.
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

  /// Makes the object, which has its size already, a dropdown of this class or of a derived one.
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

/// A dropdown of texts.
class OptionDropdown : public DropdownPopup {
 public:
  FIELDS(DropdownPopup)

  void Setup(const std::vector<std::string>& options, int index);  // IndexError
  void OnRowSelected(const Ref<VirtualListRow>& row) override;
};

}  // namespace game
