/*
 * Checks how colours, HTML colour text, animation curves and gradients turn into exact numbers,
 * above all at the edges of their ranges. Colours pass through Color32 wherever bytes matter, so
 * rounding and clamping show up as whole values. The curve tests build keys as time, value,
 * in-tangent and out-tangent, and compare Evaluate with cubics worked out by hand. The tests share
 * no state.
 */
#include <gtest/gtest.h>

#include "platform/core/curves.h"
#include "platform/core/errors.h"

using namespace platform;

TEST(Color, ConvertsToBytes) {
  // Conversion clamps to 0..1 before scaling: -1 gives 0 and 2 gives 255. 0.5 becomes 127.5 and
  // rounds to the even 128, and NaN ends as 0.
  EXPECT_EQ(Color32(Color(-1, 2, 0.5f, std::nanf(""))), Color32(0, 255, 128, 0));
  // Halves are rounded to even numbers.
  EXPECT_EQ(Color32(Color(0.5f / 255, 1.5f / 255, 2.5f / 255)), Color32(0, 2, 2));
  // Alpha defaults to 1 and is multiplied like the other channels, hence the 2 at the end.
  EXPECT_TRUE(Color(2, -1, 0) * 2 == Color(4, -2, 0, 2));  // values are not clamped
}

TEST(Color, ReadsAndWritesHtmlText) {
  EXPECT_EQ(ColorUtility::ToHtmlStringRGB({1, 0.5f, 0}), "FF8000");
  struct {
    std::string_view Text;
    bool Well;
    // Short forms double their digits, so the 8 in #F80 becomes 0x88 = 136. The fourth digit or
    // fourth pair is alpha; without it the colour is opaque.
    Color32 Value;
  } cases[] = {{"#FF8000", true, {255, 128, 0}},    {"#ff800040", true, {255, 128, 0, 64}},
               {"#F80", true, {255, 136, 0}},       {"FF8000", false, {0, 0, 0, 0}},
               {"#FF80", true, {255, 255, 136, 0}}, {"#FF800", false, {0, 0, 0, 0}},
               {"#-F8000", false, {0, 0, 0, 0}},    {"#", false, {0, 0, 0, 0}},
               {"", false, {0, 0, 0, 0}},           {"#GG0000", false, {0, 0, 0, 0}}};
  for (auto& c : cases) {
    // Starting from white shows that a failed parse overwrites the result with transparent black
    // instead of leaving it alone.
    Color color = Color::White;
    EXPECT_EQ(ColorUtility::TryParseHtmlString(c.Text, color), c.Well) << c.Text;
    EXPECT_EQ(Color32(color), c.Value) << c.Text;
  }
}

TEST(Color, IsCalculatedFromHueSaturationAndValue) {
  struct {
    float Hue;
    Color Value;
  } cases[] = {
      {0, Color::Red}, {1, Color::Red}, {1 / 3.0f, Color::Green}, {0.5f, Color::Cyan}, {2 / 3.0f, Color::Blue}};
  for (auto& c : cases)
    EXPECT_LT((Vector4(Color::HSVToRGB(c.Hue, 1, 1)) - Vector4(c.Value)).Magnitude(), 1e-5f) << c.Hue;
  // With saturation 0 the three channels equal the value. By default a value above 1 is kept,
  // while false as the last argument limits it to 1.
  EXPECT_EQ(Color::HSVToRGB(0.2f, 0, 3).G, 3);
  EXPECT_EQ(Color::HSVToRGB(0.2f, 0, 3, false).G, 1);
}

TEST(AnimationCurve, IsCubicBetweenItsKeys) {
  auto ease = AnimationCurve::EaseInOut(0, 0, 2, 4);
  EXPECT_FLOAT_EQ(ease.Evaluate(0.5f), 0.625f);  // 4 · (3 t² - 2 t³) at t = 1/4
  // Outside its keys a curve holds the value of the nearest key, and a curve without keys gives 0.
  EXPECT_EQ(ease.Evaluate(-1), 0);
  EXPECT_EQ(ease.Evaluate(3), 4);
  EXPECT_EQ(AnimationCurve().Evaluate(1), 0);
  EXPECT_FLOAT_EQ(AnimationCurve::Linear(1, 0, 3, 10).Evaluate(1.5f), 2.5f);
  AnimationCurve tangent{{0, 0, 0, 2}, {1, 0}};
  EXPECT_FLOAT_EQ(tangent.Evaluate(0.5f), 0.25f);  // 2 · (t³ - 2 t² + t)
  // An infinite tangent turns the segment into a step: the value stays 1 up to the next key and
  // jumps to 5 exactly at time 1.
  AnimationCurve step{{0, 1, 0, Mathf::Infinity}, {1, 5}};
  EXPECT_EQ(step.Evaluate(0.99f), 1);
  EXPECT_EQ(step.Evaluate(1), 5);
}

TEST(AnimationCurve, KeysAreSortedByTime) {
  AnimationCurve curve{{3, 30}, {1, 10}};
  // AddKey returns the index in sorted order: 2 falls between 1 and 3. A time that is already
  // taken gives -1 and adds nothing.
  EXPECT_EQ(curve.AddKey(2, 20), 1);
  EXPECT_EQ(curve.AddKey(2, 21), -1);
  // Moving the key from time 1 to 9 reorders the keys to 2, 3, 9, so its new index is 2.
  EXPECT_EQ(curve.MoveKey(0, {9, 90}), 2);
  EXPECT_EQ(curve.MoveKey(0, {9, 25}), 0);  // there is a key at 9 already, so the key stays at 2
  auto keys = curve.Keys();
  ASSERT_EQ(curve.Length(), 3);
  EXPECT_EQ(keys[0].Time, 2);
  EXPECT_EQ(keys[0].Value, 25);
  keys[0].Value = 0;  // a copy
  EXPECT_EQ(curve.Evaluate(2), 25);
  EXPECT_THROW(curve.MoveKey(3, {}), IndexError);
}

TEST(Gradient, ColourAndAlphaAreBlendedSeparately) {
  // Colour keys may be given out of order. At 0.5 the colour is halfway between red at 0.25 and
  // blue at 0.75, while alpha is halfway along its own keys at 0 and 1.
  Gradient gradient{{{Color::Blue, 0.75f}, {Color::Red, 0.25f}}, {{1, 0}, {0, 1}}};
  EXPECT_TRUE(gradient.Evaluate(0.5f) == Color(0.5f, 0, 0.5f, 0.5f));
  EXPECT_TRUE(gradient.Evaluate(-3) == Color::Red);
  EXPECT_TRUE(gradient.Evaluate(7) == Color(0, 0, 1, 0));
  EXPECT_TRUE(Gradient().Evaluate(0.5f) == Color::White);
}
