/*
 * Synthesises a clip from its recipe. Most kinds of layer start as a raw track, which is filtered,
 * given its volume over time and added to each side; pads and drops play notes straight into the
 * sides. Echo, smoothing and scaling to the wanted loudness follow, in this order. One generator
 * supplies all random numbers, so the order of the draws is part of the result. In a loop, steady
 * tones and modulations get whole periods, notes and grains wrap around, and filters run in before
 * sample 0, so that the end joins the start.
 */
#include "platform/sound/clip_maker.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <complex>
#include <numbers>

#include "platform/sound/clip_recipe.h"

namespace platform {
namespace {

constexpr int Rate = ClipSamples::Rate;
constexpr double FullTurn = 2 * std::numbers::pi;
constexpr double Silence = 6.9;  // exponent of e for a fall by 60 dB
using Track = std::vector<float>;

double Amplitude(double decibels) { return std::pow(10, decibels / 20); }
// Half a cosine wave from 0 to 1, with 0.5 at half the share. If a rise of 0 makes the share 0/0,
// the comparison with NaN is false and the result is 1.
double Rising(double share) { return share < 1 ? 0.5 - 0.5 * std::cos(FullTurn / 2 * share) : 1; }

/// Random numbers that depend only on a name.
class Dice {
 public:
  explicit Dice(std::string_view name) {
    for (const char letter : name) state = (state ^ static_cast<unsigned char>(letter)) * 16777619u;
    // The shifts in Next would keep a state of 0 at 0 forever. Setting the lowest bit rules that
    // out.
    state |= 1;
  }
  double Next() {  // -1 to 1
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return state / 2147483648.0 - 1;
  }
  double Share() { return Next() / 2 + 0.5; }

 private:
  std::uint32_t state = 2166136261u;
};

/// A filter with 12 dB per octave that is stable while its frequency changes.
class ClipFilter {
 public:
  void Step(double in, double hertz, double damping) {
    if (hertz != edge) {
      edge = hertz;
      // The tangent makes the digital edge fall on the wanted frequency. It grows without limit
      // towards half the sample rate, so the frequency is capped at 0.45 of the rate, 10800 Hz.
      slope = std::tan(FullTurn / 2 * std::min(hertz, Rate * 0.45) / Rate);
    }
    // Low and Band of this step depend on High, so High is solved from the input and the two
    // stored states first. A damping of 1.4 gives a flat passband; a smaller one makes Band peak
    // at the edge with a gain of 1 / damping.
    High = (in - (damping + slope) * first - second) / (1 + slope * (damping + slope));
    Band = slope * High + first;
    first = slope * High + Band;
    Low = slope * Band + second;
    second = slope * Band + Low;
  }
  double Low = 0, Band = 0, High = 0;

 private:
  double first = 0, second = 0, edge = 0, slope = 0;
};

/// The cut-off frequency of a filter, updated every 16th sample.
class FilterEdge {
 public:
  explicit FilterEdge(ClipGlide glide) : glide(glide), hertz(glide.From) {}
  // A missing word yields a glide of 0, which means that the filter is left out.
  bool IsSet() const { return glide.From > 0; }
  double At(int sample, double share) {
    if (!glide.IsSteady() && sample % 16 == 0) hertz = glide.At(share);
    return hertz;
  }

 private:
  ClipGlide glide;
  double hertz;
};

class ClipMaker {
 public:
  ClipMaker(const ClipRecipe& recipe, const std::stop_token& stop)
      : recipe(recipe),
        stop(stop),
        count(static_cast<int>(std::lround(recipe.Seconds * Rate))),
        sides(recipe.IsWide ? 2 : 1, Track(count)),
        dice(recipe.Chance) {}

  ClipSamples Make() {
    for (const ClipLayer& layer : recipe.Layers) {
      if (layer.Kind == "pad" || layer.Kind == "drops") {
        PlayChords(layer);
        continue;
      }
      for (Track& side : sides) {
        // Each side makes its own raw track and so draws new random numbers. This is what makes
        // the noise of a wide clip differ between left and right.
        const Track shaped = Shape(layer, Raw(layer));
        for (int i = 0; i < count; ++i) side[i] += shaped[i];
      }
    }
    for (std::size_t side = 0; side < sides.size(); ++side) {
      // The second side gets delay lines that are 0.7 ms longer, so its echo differs from that of
      // the first.
      if (recipe.Room > 0) AddRoom(sides[side], 0.0007 * static_cast<double>(side));
      Smooth(sides[side]);
    }
    return Pack();
  }

 private:
  /// Rounds a frequency so that a loop contains whole periods, and its end fits its start.
  double Whole(double hertz) const {
    // For example, 100.3 Hz in a loop of 2 s would be 200.6 periods; 201 periods give 100.5 Hz.
    // The minimum of one period keeps slow waves from becoming constant.
    return recipe.Loops ? std::max(1.0, std::round(hertz * recipe.Seconds)) / recipe.Seconds : hertz;
  }
  /// Returns the first sample for filters and echoes. It is negative in a loop, so that filters and echoes are settled
  /// when the loop starts.
  int LeadIn(double seconds) const { return recipe.Loops ? -std::min(count, static_cast<int>(seconds * Rate)) : 0; }
  // A lead-in is at most one clip long, so adding count once always gives a valid index.
  int Wrapped(int sample) const { return sample < 0 ? sample + count : sample; }
  static double Seconds(int sample) { return static_cast<double>(sample) / Rate; }

  Track Raw(const ClipLayer& layer) {
    if (layer.Kind == "tone") return Tone(layer);
    if (layer.Kind == "metal") return Metal(layer);
    if (layer.Kind == "grains") return Grains(layer);
    Track noise(count);
    for (float& sample : noise) sample = static_cast<float>(dice.Next());
    return noise;
  }

  /// Adds harmonics of decreasing volume. In a loop, their volume varies slowly.
  Track Tone(const ClipLayer& layer) {
    struct Part {
      std::complex<double> Phase, Breath;
      double Weight;
      int BreathTurns;
    };
    std::vector<Part> parts(static_cast<std::size_t>(layer.Number("parts", 1)));
    // 6.02 dB is a factor of 2. The default slope of 12 gives an exponent of about 2, so the third
    // harmonic has a ninth of the volume of the first.
    const double slope = layer.Number("slope", 12) / 6.02;  // decibels per octave, as an exponent
    for (std::size_t k = 0; k < parts.size(); ++k) {
      const double phase = k == 0 ? 0 : dice.Next() * 0.5, breath = dice.Share();
      // The share is between 0 and 1, so BreathTurns is 1, 2 or 3 and a valid index into breaths.
      // Whole turns per clip let the variation close in a loop.
      parts[k] = {std::polar(1.0, FullTurn * phase), std::polar(0.15, FullTurn * breath),
                  std::pow(static_cast<double>(k + 1), -slope), static_cast<int>(std::lround(1 + 2 * breath))};
    }
    const ClipGlide pitch = layer.Glide("tone", 100);
    const double start = layer.Number("at"), length = layer.Number("fall", recipe.Seconds - start);
    const double steady = Whole(pitch.From);
    Track out(count);
    double angle = 0;
    for (int i = static_cast<int>(start * Rate); i < count; ++i) {
      const double hertz = pitch.IsSteady() ? steady : pitch.At((Seconds(i) - start) / length);
      const std::complex<double> turn = std::polar(1.0, FullTurn * angle);
      // Outside a loop this is 0, which makes every breath factor exactly 1.
      const std::complex<double> slow = recipe.Loops ? std::polar(1.0, FullTurn * i / count) : 0.0;
      const std::array<std::complex<double>, 4> breaths{1.0, slow, slow * slow, slow * slow * slow};
      std::complex<double> harmonic = 1;
      double sum = 0;
      // Multiplying by turn once more gives the next harmonic without another sine. Harmonics end
      // below 6000 Hz: a tone of 1000 Hz has five at most.
      for (std::size_t k = 0; k < parts.size() && hertz * static_cast<double>(k + 1) < 6000; ++k) {
        harmonic *= turn;
        const double breath = 1 + (breaths[parts[k].BreathTurns] * parts[k].Breath).imag();
        sum += (harmonic * parts[k].Phase).imag() * parts[k].Weight * breath;
      }
      out[i] = static_cast<float>(sum);
      // Adding up the angle, instead of multiplying frequency by time, keeps the wave continuous
      // while the pitch glides. Only the fraction of a turn matters, so whole turns are dropped.
      angle += hertz / Rate;
      angle -= std::floor(angle);
    }
    return out;
  }

  /// Adds the tones of a metal plate that was hit. High tones fade first.
  Track Metal(const ClipLayer& layer) {
    const double base = layer.Number("metal", 300), fall = layer.Number("fall", 0.5);
    const int start = static_cast<int>(layer.Number("at") * Rate);
    Track out(count);
    for (const double ratio : {1.0, 1.58, 2.24, 2.92, 3.46, 4.61, 5.33}) {
      const double hertz = base * ratio * (1 + 0.01 * dice.Next()), phase = dice.Next();
      if (hertz > 5000) break;
      for (int i = start; i < count; ++i) {
        const double time = Seconds(i - start);
        // The square root of the ratio shortens the fall: a ratio of 4 would fade twice as fast as
        // a ratio of 1. As the fall is applied here, Shape does not apply it again for this kind.
        out[i] += static_cast<float>(std::sin(FullTurn * (hertz * time + phase)) / ratio *
                                     std::exp(-Silence * time * std::sqrt(ratio) / fall));
      }
    }
    return out;
  }

  /// Adds many small thuds, as of stones, fire or rain.
  Track Grains(const ClipLayer& layer) {
    const ClipGlide pitch = layer.Glide("pitch", 300), size = layer.Glide("size", 0.03);
    Track out(count);
    // The value is a number per second: 20 grains in a clip of 1.5 s make 30.
    for (int n = static_cast<int>(layer.Number("grains", 20) * recipe.Seconds); n > 0; --n) {
      const int first = static_cast<int>(dice.Share() * 0.9999 * count);
      // A random share picks a value between the ends of the glide. With a pitch of 200>800, a
      // share of 0.5 gives 400 Hz.
      const double hertz = pitch.At(dice.Share()), fall = size.At(dice.Share());
      // The square favours quiet grains: a draw of 0.5 gives a loudness of 0.4, and only draws
      // near -1 or 1 come close to 1.
      const double loud = 0.2 + 0.8 * std::pow(dice.Next(), 2);
      const int length = static_cast<int>(fall * 1.5 * Rate);
      for (int i = 0; i < length && (recipe.Loops || first + i < count); ++i) {
        const double time = Seconds(i);
        // In a loop, the remainder moves the tail of a late grain to the start. Otherwise the loop
        // condition cuts the grain at the end.
        out[(first + i) % count] += static_cast<float>(loud * std::sin(FullTurn * hertz * time) *
                                                       (1 - std::exp(-time * 900)) * std::exp(-Silence * time / fall));
      }
    }
    return out;
  }

  /// Modulates the volume like an engine, tracks or blades. Six successive strokes differ slightly.
  void Chop(const ClipLayer& layer, Track& track) const {
    // The word takes up to three values: strokes per second, depth and unevenness. Without the
    // second value the depth is 0 and the track stays as it is.
    const double depth = layer.Number("chop", 0, 1), uneven = layer.Number("chop", 0, 2);
    if (depth == 0) return;
    const double rate = Whole(layer.Number("chop")), sixth = Whole(rate / 6);
    for (int i = 0; i < count; ++i) {
      const double stroke = 0.5 + 0.5 * std::cos(FullTurn * rate * Seconds(i));
      // Squaring narrows the strokes. With a depth of 1 the track is silent between them; with 0.4
      // it keeps 0.6 of its volume there.
      const double strength = stroke * stroke * (1 + uneven * std::cos(FullTurn * sixth * Seconds(i)));
      track[i] *= static_cast<float>(1 - depth + depth * strength);
    }
  }

  /// Modulates the volume with three slow waves of different length.
  void Sway(const ClipLayer& layer, Track& track) {
    const double depth = layer.Number("sway"), rate = layer.Number("sway", 0, 1);
    // Returns before any draw, so a layer without sway uses up no random numbers here. Giving a
    // layer a sway changes the numbers that later layers get.
    if (depth == 0) return;
    std::array<double, 3> phases, rates;
    for (int wave = 0; wave < 3; ++wave) {
      phases[wave] = dice.Next();
      rates[wave] = Whole(rate * (1 + 0.62 * wave));
    }
    for (int i = 0; i < count; ++i) {
      double sum = 0;
      for (int wave = 0; wave < 3; ++wave) sum += std::sin(FullTurn * (rates[wave] * Seconds(i) + phases[wave])) / 3;
      track[i] *= static_cast<float>(1 + depth * sum);
    }
  }

  Track Shape(const ClipLayer& layer, Track track) {
    Chop(layer, track);
    const double start = layer.Number("at"), rise = layer.Number("rise", 0.004), fall = layer.Number("fall");
    // Glides of the filters run over the fall, or over the rest of the clip if there is no fall.
    const double span = fall > 0 ? fall : recipe.Seconds - start, width = layer.Number("width", 0.5);
    FilterEdge lowEdge(layer.Glide("low")), highEdge(layer.Glide("high"));
    std::array<FilterEdge, 3> bandEdges{FilterEdge(layer.Glide("band")), FilterEdge(layer.Glide("band", 0, 1)),
                                        FilterEdge(layer.Glide("band", 0, 2))};
    std::array<ClipFilter, 3> bands;
    ClipFilter low, steep, high;
    Track out(count);
    for (int i = LeadIn(0.5); i < count; ++i) {
      const double share = (Seconds(i) - start) / span;
      double sample = track[Wrapped(i)];
      if (bandEdges[0].IsSet()) {
        double sum = 0;
        // Up to three bands filter the same input side by side, and their sum replaces the sample.
        // The first band without a frequency ends the list.
        for (std::size_t band = 0; band < bands.size() && bandEdges[band].IsSet(); ++band) {
          bands[band].Step(sample, bandEdges[band].At(i, share), width);
          sum += bands[band].Band;
        }
        sample = sum;
      }
      if (lowEdge.IsSet()) {
        low.Step(sample, lowEdge.At(i, share), 1.4);
        // A second filter in series doubles the slope of the low-pass to 24 dB per octave. The
        // high-pass below has a single filter.
        steep.Step(low.Low, lowEdge.At(i, share), 1.4);
        sample = steep.Low;
      }
      if (highEdge.IsSet()) {
        high.Step(sample, highEdge.At(i, share), 1.4);
        sample = high.High;
      }
      if (i >= 0) out[i] = static_cast<float>(sample);
    }
    Sway(layer, out);
    const double gain = Amplitude(layer.Number("gain"));
    for (int i = 0; i < count; ++i) {
      const double time = Seconds(i) - start;
      double level = gain;
      // A loop gets the gain alone, because a rise or fall would make its end differ from its
      // start.
      if (!recipe.Loops) {
        level *= time < 0 ? 0 : Rising(time / rise);
        // The fall begins when the rise is over, so at the time rise the full gain is reached.
        if (fall > 0 && layer.Kind != "metal") level *= std::exp(-Silence * std::max(0.0, time - rise) / fall);
      }
      out[i] *= static_cast<float>(level);
    }
    return out;
  }

  struct Note {
    double At, Length;  // seconds
    double Key, Loudness;
    double Place;  // -1 is left, 1 is right
  };
  /// Adds a note. In a loop, the part beyond the end is added at the start.
  void Play(const ClipLayer& layer, const Note& note) {
    // Twelve keys double the frequency: key 69 is 440 Hz and key 81 is 880 Hz.
    const double hertz = 440 * std::pow(2, (note.Key - 69) / 12), rise = layer.Number("rise", 0.02);
    const double fall = layer.Number("fall", 3), slope = layer.Number("slope", 12) / 6.02;
    const double breathRate = 0.07 + 0.05 * (dice.Next() + 1), breathPhase = dice.Next();
    // The squares of both factors add up to 1, so a note is equally strong at every place. The
    // centre gives about 0.707 to each side. A clip with one side uses the left factor only.
    const double left = std::cos(FullTurn / 8 * (1 + note.Place)), right = std::sin(FullTurn / 8 * (1 + note.Place));
    // A length of 0 means a struck key, which decays from its start. A held note keeps its volume
    // for its length and decays afterwards.
    const bool isHeld = note.Length > 0;
    const int first = static_cast<int>(note.At * Rate), last = static_cast<int>((note.Length + fall) * Rate);
    for (int k = 1; k <= static_cast<int>(layer.Number("parts", 4)) && hertz * k < 4000; ++k) {
      const std::complex<double> step = std::polar(1.0, FullTurn * hertz * k / Rate);
      std::complex<double> pointer = 1;
      const double weight = note.Loudness * std::pow(k, -slope);
      // The factor for one sample; after fall seconds the product is down by 60 dB. For a struck
      // key, higher harmonics fade sooner: the fourth needs half the time.
      const double less = std::exp(-Silence * (isHeld ? 1 : std::sqrt(k)) / (fall * Rate));
      double decay = 1, breath = 1;
      for (int i = 0, to = first % count; i < last && (recipe.Loops || first + i < count); ++i, ++to) {
        if (to == count) to = 0;
        // Turns the pointer by one step for each sample, which replaces a sine call. Its imaginary
        // part is the wave.
        pointer = {pointer.real() * step.real() - pointer.imag() * step.imag(),
                   pointer.real() * step.imag() + pointer.imag() * step.real()};
        const double time = Seconds(i);
        if (time > note.Length) decay *= less;
        if (k > 1 && isHeld && i % 32 == 0)
          breath = 0.7 + 0.3 * std::sin(FullTurn * (breathRate * k * time + breathPhase));
        const double value = pointer.imag() * weight * decay * breath * (time < rise ? Rising(time / rise) : 1);
        sides[0][to] += static_cast<float>(value * left);
        if (recipe.IsWide) sides[1][to] += static_cast<float>(value * right);
      }
    }
  }

  /// Plays the chords, which divide the clip's time evenly. A pad holds them, drops play single keys.
  void PlayChords(const ClipLayer& layer) {
    const double gain = Amplitude(layer.Number("gain"));
    // Four chords in 16 s get 4 s each. ReadClip refuses pads and drops without chords, so the
    // divisor is not 0.
    const double each = recipe.Seconds / static_cast<double>(recipe.Chords.size());
    // The stop token is asked here, before each chord, and nowhere else in this class. After a
    // stop, the remaining steps still run on what has been played.
    for (std::size_t chord = 0; chord < recipe.Chords.size() && !stop.stop_requested(); ++chord) {
      const std::vector<double>& keys = recipe.Chords[chord];
      const double begin = static_cast<double>(chord) * each;
      if (layer.Kind == "pad") {
        for (std::size_t n = 0; n < keys.size(); ++n) {
          const double place = n == 0 ? 0 : n % 2 == 0 ? 0.5 : -0.5;
          // A rise makes each chord last a fifth of it longer than its share of time, so it
          // overlaps the next one. Higher places in the chord are quieter: the fourth key has half
          // the volume.
          Play(layer, {begin, each + layer.Number("rise") * 0.2, keys[n], gain / std::sqrt(static_cast<double>(n) + 1),
                       place});
        }
      } else {
        PlayDrops(layer, keys, begin, each, gain);
      }
    }
  }
  void PlayDrops(const ClipLayer& layer, const std::vector<double>& keys, double begin, double length, double gain) {
    const int steps = static_cast<int>(layer.Number("steps", 8)), above = static_cast<int>(keys.size()) - 1;
    int before = 0;
    for (int step = 0; step < steps; ++step) {
      if (above < 1 || dice.Share() > layer.Number("drops", 0.5)) continue;
      int pick = 1 + static_cast<int>(dice.Share() * 0.999 * above);  // not the lowest key, which belongs to the pad
      // Avoids playing the same key twice in a row by taking the next one, and after the highest
      // the first again: with three keys above the lowest, 3 becomes 1. With only one, it has to
      // repeat.
      if (pick == before) pick = 1 + pick % above;
      before = pick;
      // Shifts each drop by up to 24 ms, so that the steps do not sound mechanical.
      const double at = begin + length * step / steps + 0.012 * (dice.Next() + 1);
      const double loudness = gain * (0.7 + 0.3 * dice.Next());
      Play(layer, {at, 0, keys[pick] + layer.Number("up", 12), loudness, 0.6 * dice.Next()});
    }
  }

  /// Adds an echo of eight delay lines that feed each other.
  void AddRoom(Track& track, double shift) const {
    struct Echo {
      std::vector<float> Line;
      std::size_t At = 0;
      double Dull = 0, Out = 0;
    };
    std::vector<Echo> echoes;
    for (const double time : {0.0311, 0.0373, 0.0419, 0.0477, 0.0533, 0.0591, 0.0647, 0.0719})
      echoes.push_back({std::vector<float>(static_cast<std::size_t>((time + shift) * Rate))});
    ClipFilter bass;  // removes low tones, which would boom
    Track wet(count);
    for (int i = LeadIn(4); i < count; ++i) {
      // All outputs are read and summed before any line is written, because each line is fed from
      // all eight.
      double sum = 0;
      for (Echo& echo : echoes) {
        echo.Out = echo.Dull += 0.35 * (echo.Line[echo.At] - echo.Dull);
        sum += echo.Out;
      }
      bass.Step(track[Wrapped(i)], 220, 1.4);
      for (Echo& echo : echoes) {
        // Subtracting a quarter of the sum mixes eight lines without changing their total energy:
        // a single output of 1 becomes 0.75 and seven times -0.25, whose squares add up to 1. The
        // factor 0.86 and the dulling above make the echo die away.
        echo.Line[echo.At] = static_cast<float>(bass.High * 0.35 + 0.86 * (echo.Out - sum / 4));
        if (++echo.At == echo.Line.size()) echo.At = 0;
      }
      if (i >= 0) wet[i] = static_cast<float>(sum * 0.5);
    }
    for (int i = 0; i < count; ++i) track[i] += wet[i] * static_cast<float>(recipe.Room);
  }

  /// Removes rumble and most tones above 6 kHz. Fades in and out, except in a loop.
  void Smooth(Track& track) const {
    ClipFilter rumble, harsh;
    const Track in = track;
    for (int i = LeadIn(0.5); i < count; ++i) {
      rumble.Step(in[Wrapped(i)], 30, 1.4);
      harsh.Step(rumble.High, 6000, 1.4);
      if (i >= 0) track[i] = static_cast<float>(harsh.Low);
    }
    if (recipe.Loops) return;
    // The fade-in takes 48 samples, or 2 ms. The fade-out takes 0.1 s, but at most a quarter of
    // the clip: the shortest clip has 2400 samples and fades over 600.
    const int begin = Rate / 500, end = std::min(count / 4, Rate / 10);
    for (int i = 0; i < begin; ++i) track[i] *= static_cast<float>(i) / static_cast<float>(begin);
    for (int i = 0; i < end; ++i) track[count - 1 - i] *= static_cast<float>(Rising(static_cast<double>(i) / end));
  }

  /// Scales the clip to its level. Peaks above -1.5 dB are compressed, not cut off.
  ClipSamples Pack() const {
    ClipSamples clip{.Sides = static_cast<int>(sides.size())};
    // Not 0, so that a silent clip can be divided by it.
    double peak = 1e-9;
    for (const Track& side : sides) {
      for (const float sample : side) peak = std::max<double>(peak, std::abs(sample));
    }
    const auto fill = [&](auto&& shape) {
      clip.Values.clear();
      clip.Values.reserve(sides.size() * static_cast<std::size_t>(count));
      for (int i = 0; i < count; ++i) {
        for (const Track& side : sides)
          clip.Values.push_back(static_cast<std::int16_t>(std::lround(shape(side[i]) * 32767)));
      }
    };
    // Fills the clip at full scale just to measure it. If that gives -15 LUFS and the level is
    // -21, the gain is -6 dB, or about half, and the second pass starts again from the unscaled
    // sides.
    fill([&](double sample) { return sample / peak; });
    const double gain = Amplitude(recipe.Level - LoudnessOf(clip)) / peak;
    fill([&](double sample) {
      constexpr double knee = 0.5, room = 0.84 - knee;
      const double value = sample * gain, size = std::abs(value);
      // Values below 0.5 stay as they are. Larger ones approach 0.84 but never exceed it: 0.84
      // itself becomes about 0.76. The curve has no corner at the knee. A clip with many peaks
      // ends up quieter than its level.
      return size < knee ? value : std::copysign(knee + room * std::tanh((size - knee) / room), value);
    });
    return clip;
  }

  const ClipRecipe& recipe;
  const std::stop_token& stop;
  // Must stay declared before sides, which takes its length from it during construction.
  int count;
  std::vector<Track> sides;
  Dice dice;
};

}  // namespace

ClipSamples MakeClip(const ClipRecipe& recipe, const std::stop_token& stop) { return ClipMaker(recipe, stop).Make(); }

double LoudnessOf(const ClipSamples& clip) {
  const std::size_t count = clip.Values.size() / static_cast<std::size_t>(clip.Sides), window = Rate * 2 / 5;
  std::vector<double> power(count);
  for (int side = 0; side < clip.Sides; ++side) {
    ClipFilter deep, shelf;
    for (std::size_t i = 0; i < count; ++i) {
      deep.Step(clip.Values[i * static_cast<std::size_t>(clip.Sides) + static_cast<std::size_t>(side)] / 32768.0, 38,
                2);
      shelf.Step(deep.High, 1682, 1.41);
      // Raises high tones by 4 dB, a factor of 1.585, and leaves low ones unchanged. The middle
      // factor is about the square root of that and joins the two smoothly.
      const double heard = shelf.Low + 1.26 * shelf.Band * 1.41 + 1.585 * shelf.High;
      power[i] += heard * heard;
    }
  }
  double sum = 0, most = 0;
  for (std::size_t i = 0; i < count; ++i) {
    // Keeps a running sum over the last 9600 samples by adding the newest and removing the one
    // that leaves the window. A clip shorter than 0.4 s is still divided by the whole window, as
    // if silence followed.
    sum += power[i] - (i >= window ? power[i - window] : 0);
    most = std::max(most, sum);
  }
  // The tiny addend keeps the logarithm finite for silence, which gives about -121.
  return -0.691 + 10 * std::log10(most / static_cast<double>(window) + 1e-12);
}

}  // namespace platform
