// Whether the made sounds are what a child needs to hear.
#include <SDL.h>
#include <SDL_mixer.h>
#include <doctest/doctest.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "audio.h"
#include "content/tables/number_words.h"
#include "listener.h"
#include "support/paths.h"
#include "table.h"

using namespace ravoz;
using test::Listener;

namespace {

// The lists that the sounds are made from. The finished sounds lie under test::assets() instead,
// so most tests here hold one against the other.
const auto recipes = test::source() / "art/sounds";

// Has the form of the first column of index.tsv, so the result serves both as a key of made() and
// as a path for Player::load: "farm" becomes "Audio/farm.mp3".
std::string file(const std::string& name) { return "Audio/" + name + ".mp3"; }

// Each line of index.tsv: how long the sound is, to the sample.
const std::map<std::string, std::size_t>& made() {
    // Filled at the first call and then kept, so the table is read once for all tests.
    static const std::map<std::string, std::size_t> lengths = [] {
        std::map<std::string, std::size_t> all;
        for (const sounds::Row& row : sounds::readTable(test::assets() / "Audio/index.tsv"))
            all[row.at(0)] = std::stoul(row.at(2));
        return all;
    }();
    return lengths;
}

// Loads sounds as the game does.
class Player {
public:
    Player() {
        // Must come before SDL starts its audio, which picks the driver then. The dummy one needs
        // no sound card.
        SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
        REQUIRE(SDL_InitSubSystem(SDL_INIT_AUDIO) == 0);
        // The 0 forbids SDL to settle for another format. load() relies on that: it reads 16-bit
        // samples, left and right in turn.
        REQUIRE(Mix_OpenAudioDevice(44100, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0);
    }
    ~Player() {
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    sounds::Clip load(const std::string& name) const {
        // Decodes the whole file and converts it to the format of the open device, so a Player
        // must be alive.
        Mix_Chunk* chunk = Mix_LoadWAV((test::assets() / name).c_str());
        REQUIRE_MESSAGE(chunk, name << ": " << Mix_GetError());
        sounds::Clip clip{{{}, {}}};
        const auto* samples = reinterpret_cast<const short*>(chunk->abuf);
        // alen counts bytes, two for each sample. Even samples go to the left channel and odd ones
        // to the right, and 16384 becomes 0.5.
        for (std::size_t i = 0; i < chunk->alen / 2; ++i)
            clip.channels[i % 2].push_back(static_cast<float>(samples[i]) / 32768);
        Mix_FreeChunk(chunk);
        return clip;
    }
};

// One side only: voices have the same on both, and would count twice.
double oneSide(const sounds::Clip& clip) { return sounds::loudness({{clip.channels.front()}}); }

// How much each 20 ms of the samples hold of what the filter lets through.
std::vector<double> energies(sounds::Samples samples, const sounds::Filter& filter) {
    // Filtering twice doubles the steepness, so less of the neighbouring frequencies leaks into a
    // band. The samples are the function's own copy.
    for (int steeper = 0; steeper < 2; ++steeper) sounds::apply(filter, samples);
    const std::size_t moment = sounds::samplesIn(20);
    // Whole moments only: the division drops a shorter rest at the end, and the loop below stops
    // before it.
    std::vector<double> sums(samples.size() / moment);
    for (std::size_t i = 0; i < sums.size() * moment; ++i)
        sums[i / moment] += static_cast<double>(samples[i]) * samples[i];
    return sums;
}

// Ten times the logarithm, not twenty, because energies are squares already: a tenth of the energy
// is -10. No energy at all gives minus infinity.
double decibels(double energy) { return 10 * std::log10(energy); }

// The value below which such a part of all values lies.
double quantile(std::vector<double> values, double part) {
    std::ranges::sort(values);
    // Of ten values, part 0.5 takes index 5, the sixth smallest. With no values, or a part of 1,
    // at() throws.
    return values.at(static_cast<std::size_t>(part * static_cast<double>(values.size())));
}

// Takes the voices whose third column is one of the manners, in the order of the table. What was
// heard stays empty until a Listener fills it in.
std::vector<Listener::Clip> voicesIn(const std::set<std::string>& manners) {
    std::vector<Listener::Clip> clips;
    for (const sounds::Row& row : sounds::readTable(recipes / "voices.tsv"))
        if (manners.contains(row.at(2)))
            clips.push_back({file(row.at(0)), test::plainWords(row.at(1)), {}});
    return clips;
}

}  // namespace

TEST_CASE("every sound that the game names is made") {
    // Gathers all missing names, so that one failed run shows the whole list.
    std::string missing;
    std::ifstream table(test::source() / "content/sounds.tsv");
    REQUIRE(table);
    int named = 0;
    for (std::string line; std::getline(table, line);) {
        if (line.empty() || line.front() == '#') continue;
        std::istringstream fields(line);
        std::string handle, batch;
        fields >> handle >> batch;
        // After the handle and the batch, the rest of the line is names, however many there are.
        for (std::string name; fields >> name; ++named)
            if (!made().contains(file(name))) missing += name + " ";
    }
    CHECK(missing == "");
    // Without this, a table that yields no names would pass, as nothing would be missing.
    CHECK(named > 150);
}

TEST_CASE("voices are equally loud, and end before the next sound begins") {
    const Player player;
    for (const sounds::Row& row : sounds::readTable(recipes / "voices.tsv")) {
        if (row.at(2) == "creature") continue;
        CAPTURE(row.at(0));
        const sounds::Clip clip = player.load(file(row.at(0)));
        // Words of a sentence are louder at its beginning than at its end.
        const bool joins = made().contains(file(row.at(0) + "-on")) || row.at(1).contains("…");
        // Around -19: a voice at -19.5 passes, while one at -21 passes only if it joins another.
        CHECK(std::abs(oneSide(clip) + 19) < (joins ? 3.6 : 0.6));
        CHECK(sounds::peak(clip) < 0.99);
        // The fourth column is the longest time allowed in milliseconds. Empty means no limit.
        if (!row.at(3).empty()) CHECK(clip.milliseconds() < std::stod(row.at(3)));
    }
}

TEST_CASE("the voice hisses no more than people do") {
    const Player player;
    std::vector<double> buzz;  // of each voice's vowels, in decibels against them
    for (const sounds::Row& row : sounds::readTable(test::assets() / "Audio/index.tsv")) {
        if (row.at(4) == "sound") continue;
        CAPTURE(row.at(0));
        const sounds::Samples voice = player.load(row.at(0)).channels.front();
        // Three bands of the same moments, so that index i means the same 20 ms in each.
        const auto low = energies(voice, sounds::Filter::lowPass(4000));
        const auto sharp = energies(voice, sounds::Filter::highPass(5000));
        const auto high = energies(voice, sounds::Filter::highPass(8500));
        // The level that a tenth of the moments reach or pass. A single burst would sway the
        // maximum, but hardly this.
        const double loud = quantile(low, 0.9);
        // -7 decibels is about a fifth of the energy of the loud moments.
        CHECK(decibels(std::ranges::max(sharp) / loud) < -7);  // its sharpest "s"
        std::vector<double> inVowels;
        // Moments with more than a quarter of the loud level, about 6 decibels below it, pass for
        // vowels. A voice with any low sound has at least one; for pure silence the quantile below
        // would throw.
        for (std::size_t i = 0; i < low.size(); ++i)
            if (low[i] > loud / 4) inVowels.push_back(high[i] / low[i]);
        buzz.push_back(decibels(quantile(inVowels, 0.5)));
    }
    // The median over all voices, so a few may buzz more. -42 decibels is about one part in 16000.
    CHECK(quantile(buzz, 0.5) < -42);
}

TEST_CASE("effects end before the sound that follows them") {
    const Player player;
    std::ifstream list(recipes / "effects.txt");
    int limited = 0;
    for (std::string line; std::getline(list, line);) {
        // Only a line that starts with a name describes an effect; indented lines are passed over.
        if (line.empty() || line.front() == '#' || line.front() == ' ') continue;
        std::istringstream words(line);
        std::string name;
        words >> name;
        CAPTURE(name);
        const sounds::Clip clip = player.load(file(name));
        CHECK(sounds::peak(clip) < 0.99);
        CHECK(oneSide(clip) < -18);  // never louder than the voice
        // What follows the name is read as pairs of key and value: "limit 400" demands less than
        // 400 milliseconds. Other keys are skipped together with their values.
        for (std::string key, value; words >> key >> value;)
            if (key == "limit") {
                CHECK(clip.milliseconds() < std::stod(value));
                ++limited;
            }
    }
    // Fails too when the list cannot be opened or its limits are no longer recognised.
    CHECK(limited > 10);
}

TEST_CASE("music repeats without a gap or a click") {
    const Player player;
    for (const std::string name : {"outdoors", "farm"}) {
        CAPTURE(name);
        const sounds::Clip clip = player.load(file(name));
        // What the decoder leaves of the encoder's silence, the game cuts off.
        REQUIRE(clip.length() >= made().at(file(name)));
        const std::size_t length = made().at(file(name));
        // More than 500 samples too many means that the silence is still there, and the music
        // begins 1105 samples in. For a length of 100000, a clip of 102000 samples is read from
        // 1105, one of 100400 from 0.
        const std::size_t lead = clip.length() > length + 500 ? 1105 : 0;
        for (const sounds::Samples& side : clip.channels) {
            const float* first = side.data() + lead;
            const float* last = first + length - 1;
            double usual = 0, start = 0, end = 0;
            for (int i = 1; i <= 2000; ++i) {
                // The largest step between neighbouring samples in the first and last 2000 shows
                // how much the music moves by itself near the seam.
                usual = std::max<double>(usual, std::abs(first[i] - first[i - 1]));
                usual = std::max<double>(usual, std::abs(last[-i] - last[1 - i]));
                start += first[i] * first[i];
                end += last[-i] * last[-i];
            }
            // When the music repeats, the last sample is followed by the first. A step much larger
            // than the usual ones would be heard as a click.
            CHECK(std::abs(*first - *last) <= 1.5 * usual);
            // A sum of squares is zero only if all those samples are, which would be a gap at the
            // seam.
            CHECK(start > 0);
            CHECK(end > 0);
        }
    }
}

TEST_CASE("a stranger hears every number rightly") {
    // Exactly one clip for each number from 0 to 100: the count finds a missing one as well as a
    // double.
    std::vector<Listener::Clip> clips = voicesIn({"number"});
    for (int number = 0; number <= 100; ++number)
        CHECK(std::ranges::count(clips, file(std::string(numberWord(number))),
                                 &Listener::Clip::name) == 1);
    // Writes what was heard into the clips themselves, so the comparison has to come after it.
    Listener::hearOneOf(clips);
    for (const auto& clip : clips) CHECK(clip.heard == clip.words);
}

TEST_CASE("a stranger hears at least nine in ten of all else word for word") {
    struct Voices {
        std::string what;
        std::set<std::string> manners;
        void (*hear)(std::vector<Listener::Clip>&);
    };
    // Each group must reach its share alone, so a group that is heard well cannot make up for
    // another.
    for (const auto& [what, manners, hear] :
         {Voices{"instructions", {"tell", "ask", "rise"}, Listener::hearWords},
          Voices{"beginnings of instructions", {"open", "bright"}, Listener::hearWords},
          Voices{"introductions and cheers", {"cheer"}, Listener::hearWords},
          Voices{"names of things", {"end", "joint"}, Listener::hearOneOf},
          Voices{"names of hosts", {"name"}, Listener::hearOneOf}}) {
        std::vector<Listener::Clip> clips = voicesIn(manners);
        hear(clips);
        std::string misheard;
        int right = 0;
        for (const auto& clip : clips) {
            if (clip.heard == clip.words)
                ++right;
            else
                misheard += "\n\"" + clip.words + "\" heard as \"" + clip.heard + "\"";
        }
        MESSAGE(right << " of " << clips.size() << " " << what << " heard" << misheard);
        // In whole numbers, to avoid rounding: of 20 clips, 18 right give 180 against 180 and
        // pass, 17 do not.
        CHECK(right * 10 >= static_cast<int>(clips.size()) * 9);
    }
}
