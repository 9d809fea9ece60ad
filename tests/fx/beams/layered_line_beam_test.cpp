/*
 * Tests that a layered beam takes its widths, colours and texture offset from the curves of its
 * layer, and that reversing it swaps the two ends of the line but not the scrolling.
 */
#include "fx/beams/layered_line_beam.h"

#include "fx/beams/beam_test.h"
#include "fx/effect_world.h"
#include "platform/graphics/shader.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;

TEST(LayeredLineBeam, WidthsAndColoursFollowTheirCurvesAlsoInReverse) {
  for (bool isReversed : {false, true}) {
    Runtime runtime;
    Ref<LayeredLineBeam> beam = Object::Instantiate(Piece("Beam"))->GetComponent<LayeredLineBeam>();
    beam->Reverse = isReversed;
    // A frame of 0.5 s is a quarter of this period, so the curves are read at 0.25: width A is 4 *
    // 0.25 = 1 and colour A is a quarter of the way from black to red.
    beam->Period = 2;
    BeamLayer& layer = beam->Layers[0];
    layer.WidthA = AnimationCurve::Linear(0, 0, 1, 4);
    layer.WidthB = AnimationCurve::Linear(0, 8, 1, 8);
    layer.ColourA = {{{Color::Black, 0}, {Color::Red, 1}}, {{1, 0}}};
    layer.ColourB = {{{Color::Blue, 0}}, {{1, 0}}};
    // A constant speed of 0.5 over 0.5 s gives the offset 0.25.
    layer.ScrollSpeed = AnimationCurve::Linear(0, 0.5f, 2, 0.5f);
    runtime.Frame(0.5f);
    const LineRenderer& line = *layer.Line;
    EXPECT_EQ(std::pair(line.StartWidth, line.EndWidth), isReversed ? std::pair(8.0f, 1.0f) : std::pair(1.0f, 8.0f));
    EXPECT_EQ(isReversed ? line.EndColor : line.StartColor, Color(0.25f, 0, 0));
    EXPECT_EQ(isReversed ? line.StartColor : line.EndColor, Color::Blue);
    EXPECT_EQ(line.SharedMaterial()->MainTextureOffset().X, 0.25f);
  }
}
