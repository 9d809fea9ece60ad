#include "extras/ui/gauges/segment_reveal.h"

#include "menus/navigation/navigation_world.h"
#include "ui/gauges/moving_bars.h"
#include "ui/layout/reveal_clip.h"

namespace game {
namespace {

struct SegmentBars : testing::Test, NavigationWorld {};

TEST_F(SegmentBars, SegmentsFillOneAfterTheOther) {
  SegmentReveal reveal{.StartFractions = {0, 0.5f, 0}, .Delay = 1, .Total = 25, .Step = 10};
  auto bars = Make<Image>([&](auto&, GameObject& object) {
    for (int i = 0; i < 3; ++i) {
      reveal.Bars.push_back(Ui::Add<RevealBar>(object, "Segment", [](RevealBar& bar) {
        for (auto* part : {&bar.Primary, &bar.Rest, &bar.Secondary})
          *part = Ui::Add<RectRevealClip>(*bar.GetGameObject(), "Part");
      }));
    }
  });
  const auto ends = [&] {
    std::vector<float> values;
    for (auto& bar : reveal.Bars) values.push_back(bar->Secondary->GetEnd());
    return values;
  };
  bars->StartCoroutine(SegmentRevealRoutine(reveal, 0));
  Pass(1.5f);
  EXPECT_THAT(ends(), ElementsAre(1, 0, 0));
  Pass(2);
  EXPECT_THAT(ends(), ElementsAre(1, 1, 0.5f));
}

}  // namespace
}  // namespace game
