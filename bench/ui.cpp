// Measures a canvas with 2,000 graphics in nested layouts: a list of rows with an icon, two texts and a bar.

#include "platform/ui/ui.h"

#include <benchmark/benchmark.h>

#include "platform/core/game_object.h"
#include "platform/graphics/camera.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/testing.h"

using namespace platform;

namespace {

constexpr int rows = 500;

Ref<GameObject> BuildList() {
  return GameObject::Create("Canvas", [](GameObject& canvas) {
    canvas.AddComponent<Canvas>();
    canvas.AddComponent<GraphicRaycaster>();
    canvas.Child("List", [](GameObject& list) {
      list.AddComponent<VerticalLayoutGroup>()->SetSpacing(2);
      list.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
      for (int i = 0; i < rows; ++i) {
        list.Child("Row", [i](GameObject& row) {
          row.AddComponent<HorizontalLayoutGroup>()->SetPadding({4, 4, 2, 2});
          row.Child("Icon", [](GameObject& o) {
            o.AddComponent<Image>();
            o.AddComponent<LayoutElement>()->SetPreferredWidth(24);
          });
          row.Child("Texts", [i](GameObject& texts) {
            texts.AddComponent<VerticalLayoutGroup>();
            texts.Child("Title",
                        [i](GameObject& o) { o.AddComponent<Text>()->SetContent("Player " + std::to_string(i)); });
            texts.Child("Note",
                        [](GameObject& o) { o.AddComponent<Text>()->SetContent("<b>online</b> for 12 minutes"); });
          });
          row.Child("Bar", [](GameObject& o) {
            o.AddComponent<Image>();
            o.AddComponent<LayoutElement>()->SetFlexibleWidth(1);
          });
        });
      }
    });
  });
}

void LayOutFromNothing(benchmark::State& state) {
  Runtime runtime;
  for (auto _ : state) {
    state.PauseTiming();
    auto canvas = BuildList();
    state.ResumeTiming();
    UpdateCanvases();
    state.PauseTiming();
    Object::DestroyImmediate(canvas);
    runtime.Frame(0.01f);
    state.ResumeTiming();
  }
}
BENCHMARK(LayOutFromNothing)->Unit(benchmark::kMillisecond);

void RestingFrame(benchmark::State& state) {
  Runtime runtime;
  GameObject::Create("Events")->AddComponent<EventSystem>();
  if (state.range(0) != 0) {
    auto canvas = BuildList()->GetComponent<Canvas>();
    if (state.range(0) == 2) {
      canvas->RenderMode = RenderMode::ScreenSpaceCamera;
      canvas->WorldCamera = GameObject::Create("Camera")->AddComponent<Camera>();
    }
  }
  MovePointer(960, 540);
  runtime.Advance(0.1f, 0.01f);
  for (auto _ : state) runtime.Frame(0.001f);
}
BENCHMARK(RestingFrame)->ArgName("none_overlay_camera")->DenseRange(0, 2)->Unit(benchmark::kMicrosecond);

void OneTextChanges(benchmark::State& state) {
  Runtime runtime;
  auto text = BuildList()->GetComponentInChildren<Text>();
  runtime.Frame(0.01f);
  int number = 0;
  for (auto _ : state) {
    text->SetContent(std::to_string(++number));
    UpdateCanvases();
  }
}
BENCHMARK(OneTextChanges)->Unit(benchmark::kMicrosecond);

}  // namespace
