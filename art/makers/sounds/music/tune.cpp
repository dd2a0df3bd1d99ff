/*
 * Reads a score written as text into a Tune. readScore goes through the lines and gathers
 * settings, chords and each part's bars, still as text, in a Score. Then readTune walks through
 * the form, and addSection turns the bars into notes: addMelody for a melody, addSteps for an
 * accompaniment that follows the chords. Notes are made only after the last line is read, so
 * chords, form and parts can come in any order, but a part's bars must follow its own part line.
 * Errors rise as exceptions to where the file is known and go to complain there.
 */
#include "tune.h"

#include "../notes.h"
#include "../table.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <iterator>
#include <map>
#include <sstream>
#include <stdexcept>

namespace sounds {

namespace {

constexpr double beats = 4;  // in a bar

// The tones of "C", "F#m7", "G7", "Cmaj7", "Gsus4": root first, counted from C.
std::vector<int> chordTones(const std::string& name) {
    // Only the capitals A to G name a root; aboveC finds no small letters.
    const auto root = name.empty() ? std::nullopt : aboveC(name.front());
    if (!root) throw std::runtime_error("\"" + name + "\" is not a chord");
    // Where the kind begins. In "F#m7" the root is 5, the sharp makes it 6 and the kind is "m7",
    // so the tones are 6, 9, 13 and 16. They are not folded back into one octave.
    std::size_t rest = 1;
    int tone = *root;
    if (name.size() > 1 && (name[1] == '#' || name[1] == 'b'))
        tone += name[1] == '#' ? 1 : -1, ++rest;
    static const std::map<std::string, std::vector<int>> kinds{
        {"", {0, 4, 7}},       {"m", {0, 3, 7}},        {"7", {0, 4, 7, 10}},
        {"m7", {0, 3, 7, 10}}, {"maj7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}},
        {"sus4", {0, 5, 7}},   {"add9", {0, 4, 7, 14}}};
    const auto kind = kinds.find(name.substr(rest));
    if (kind == kinds.end()) throw std::runtime_error("\"" + name + "\" is not a chord");
    std::vector<int> tones = kind->second;
    for (int& t : tones) t += tone;
    return tones;
}

// The chords of a section, a bar each; two in a bar share it.
using Harmony = std::vector<std::vector<std::string>>;

// A '|' at the very end adds no bar, but one at the very front adds an empty bar.
std::vector<std::string> bars(const std::string& text) {
    std::vector<std::string> list;
    std::istringstream in(text);
    for (std::string bar; std::getline(in, bar, '|');) list.push_back(bar);
    return list;
}

std::vector<std::string> words(const std::string& text) {
    std::istringstream in(text);
    return {std::istream_iterator<std::string>(in), {}};
}

// A melody bar: "e2 ^f g3 z [CEG]": letters as in ABC notation, lengths in eighths.
void addMelody(const std::string& bar, double start, int strength, std::vector<Note>& out) {
    double at = start;
    std::vector<int> chord;
    bool inChord = false;
    for (std::size_t i = 0; i < bar.size();) {
        const char c = bar[i++];
        if (c == ' ') continue;
        if (c == '[') {
            inChord = true;
            continue;
        }
        // ']' and 'z' have no key and go straight on to the length. ']' closes the keys gathered
        // so far; 'z' outside brackets leaves the chord empty, so only time passes.
        if (c != ']' && c != 'z') {
            const int sharp = c == '^' ? 1 : c == '_' ? -1 : 0;
            // When the bar ends right after the sign, at() throws, and addSection adds which bar
            // it was.
            const char letter = sharp ? bar.at(i++) : c;
            const auto step =
                aboveC(static_cast<char>(std::toupper(static_cast<unsigned char>(letter))));
            if (!step) throw std::runtime_error("\"" + bar + "\" has a note that does not exist");
            // Capitals lie in the octave from middle C, small letters one above: "e" is 60 + 4 +
            // 12 = 76, "^f" is 78 and "C," is 48.
            int key =
                60 + *step + sharp + (std::islower(static_cast<unsigned char>(letter)) ? 12 : 0);
            for (; i < bar.size() && (bar[i] == '\'' || bar[i] == ','); ++i)
                key += bar[i] == ',' ? -12 : 12;
            chord.push_back(key);
            // Inside brackets no length is read; a digit there would be taken for a note and
            // refused. The length follows the ']' and holds for the whole chord.
            if (inChord) continue;
        }
        inChord = false;
        std::size_t end = i;
        while (end < bar.size() && std::isdigit(static_cast<unsigned char>(bar[end]))) ++end;
        // An eighth is half a beat: "g3" lasts 1.5 beats, "g" 0.5 and "g/" 0.25.
        double length = end > i ? std::stod(bar.substr(i, end - i)) / 2 : 0.5;
        i = end;
        if (i < bar.size() && bar[i] == '/') length /= 2, ++i;
        // Notes sound for 94 % of their time, which leaves a small gap before the next. Those on
        // the first and third beat of a bar are 8 stronger. The exact comparison works because all
        // times are multiples of a quarter beat.
        for (const int key : chord)
            out.push_back(
                {at, length * 0.94, key, strength + (at == std::floor(at / 2) * 2 ? 8 : 0)});
        chord.clear();
        at += length;
    }
    // Keeps the melody in step with the chords. An empty bar fails too, so a silent bar is written
    // as "z8".
    if (std::abs(at - start - beats) > 0.01)
        throw std::runtime_error("\"" + bar + "\" is not " +
                                 std::to_string(static_cast<int>(beats)) + " beats long");
}

// An accompaniment bar: evenly spaced steps. "1 3 5" pick tones of the chord, "D u" strum it down
// and up, "x o" strike a drum, "." rests, "-" lets the note before ring on.
struct Picking {
    // octave in which chord tones are counted; 4 begins at middle C
    int octave;
    // the key that "x" and "o" strike
    int drum;
};

void addSteps(const std::string& bar, const std::vector<std::string>& chords, double start,
              int strength, const Picking& picking, std::vector<Note>& out) {
    const std::vector<std::string> steps = words(bar);
    // The number of steps sets the pace: eight last half a beat each, four a whole one. A blank
    // bar has no steps, and the loop does not run.
    const double each = beats / static_cast<double>(steps.size());
    for (std::size_t i = 0; i < steps.size(); ++i) {
        const std::string& step = steps[i];
        const double at = start + each * static_cast<double>(i);
        if (step == ".") continue;
        if (step == "-") {
            // `out` holds the whole part, so the last note can also be one from the bar before.
            if (!out.empty()) out.back().length += each;
            continue;
        }
        // Spreads the chords evenly over the steps: with 2 chords and 8 steps, steps 0 to 3 take
        // the first and 4 to 7 the second.
        const std::vector<int> tones = chordTones(chords[i * chords.size() / steps.size()]);
        const char c = step.front();
        if (c == 'x' || c == 'o') {
            // "o" is the softer stroke: at strength 80 it gets 48.
            out.push_back({at, each, picking.drum, c == 'x' ? strength : strength * 6 / 10});
        } else if (c == 'D' || c == 'u' || c == 'd') {
            // The strings of a ukulele, each stopped at the first fret that belongs to the chord.
            std::array<int, 4> strings{67, 60, 64, 69};
            // For C, the strings 67, 60 and 64 already belong to the chord and stay open, while 69
            // climbs to 72. The search ends within an octave, as every chord has at least one
            // tone.
            for (int& s : strings)
                while (std::none_of(tones.begin(), tones.end(),
                                    [&](int t) { return (s - t) % 12 == 0; }))
                    ++s;
            const bool up = c == 'u';
            if (up) std::reverse(strings.begin(), strings.end());
            // An upstroke begins at the last string and leaves out the first. Its strings follow
            // each other by 9 ms, those of a downstroke by 13, so a full downstroke takes 39 ms.
            for (std::size_t s = 0; s < (up ? 3u : 4u); ++s)
                out.push_back({at, each * 1.4, strings[s], (c == 'D' ? strength : strength * 3 / 4),
                               (up ? 9.0 : 13.0) * static_cast<double>(s)});
        } else if (std::isdigit(static_cast<unsigned char>(c))) {
            // 1 root, 3 third, 5 fifth, 7 seventh (or the root above), 8 the root above.
            const std::size_t index = static_cast<std::size_t>(c - '1') / 2;
            // A "7" on G7 finds the fourth tone, 17. On plain G there are only three tones, so it
            // takes the root above, 19.
            int key = c == '8' || index >= tones.size() ? tones[0] + 12 : tones[index];
            // Tones count from C, and octave 4 must give 60, hence the + 1. On a C chord with
            // octave 2, "1" is key 36 and "1'" is 48.
            key += 12 * (picking.octave + 1);
            for (const char mark : step.substr(1)) key += mark == ',' ? -12 : mark == '\'' ? 12 : 0;
            out.push_back({at, each * 0.9, key, strength});
        } else {
            throw std::runtime_error("\"" + step + "\" is no step");
        }
    }
}

// What a part plays in each section; '*' in all that it does not name.
struct Writing {
    Part part;
    bool melody = false;
    Picking picking{4, 0};
    int strength = 80;
    // bars as written, by section letter; they become notes again each time the form names the
    // section
    std::map<char, std::vector<std::string>> sections;
};

struct Score {
    Tune tune;
    std::string form;  // the sections, in the order in which they are played
    std::map<char, Harmony> harmony;
    std::vector<Writing> parts;
};

// "part cello instrument 45 octave 2 strength 84 volume 0 side 44 room 30"
Writing readPart(std::istream& fields) {
    Writing w;
    std::string name, setting;
    double value = 0;
    // The name is only stepped over, so that the settings after it can be read in pairs.
    fields >> name;
    while (fields >> setting) {
        if (setting == "melody") {
            w.melody = true;
            continue;
        }
        if (!(fields >> value)) throw std::runtime_error("\"" + setting + "\" has no value");
        // "drum" stands for two things, instrument 128 and the key to strike, so a drum part needs
        // no "instrument".
        if (setting == "instrument")
            w.part.instrument = static_cast<int>(value);
        else if (setting == "drum")
            w.part.instrument = 128, w.picking.drum = static_cast<int>(value);
        else if (setting == "octave")
            w.picking.octave = static_cast<int>(value);
        else if (setting == "strength")
            w.strength = static_cast<int>(value);
        else if (setting == "volume")
            w.part.volume = value;
        else if (setting == "side")
            w.part.side = value;
        else if (setting == "room")
            w.part.room = value;
        else
            throw std::runtime_error("there is no setting \"" + setting + "\"");
    }
    return w;
}

std::vector<std::string> restInBars(std::istream& fields) {
    std::string rest;
    std::getline(fields, rest);
    return bars(rest);
}

void readLine(const std::string& key, std::istream& fields, Score& score) {
    Tune& tune = score.tune;
    if (key == "tempo") {
        fields >> tune.tempo;
    } else if (key == "swing") {
        fields >> tune.swing;
    } else if (key == "level") {
        fields >> tune.level;
    } else if (key == "thin") {
        fields >> tune.thin;
    } else if (key == "loops") {
        tune.loops = true;
    } else if (key == "form") {
        // Each letter is a section, so "A A B" and "AAB" mean the same form.
        for (std::string section; fields >> section;) score.form += section;
    } else if (key == "chords") {
        std::string section;
        fields >> section;
        for (const std::string& bar : restInBars(fields))
            score.harmony[section.front()].push_back(words(bar));
    } else if (key == "part") {
        score.parts.push_back(readPart(fields));
    } else if (key.size() == 1 && !score.parts.empty()) {
        // Several lines with the same letter join into one section. A letter before the first part
        // line goes to the error below.
        auto& section = score.parts.back().sections[key.front()];
        for (const std::string& bar : restInBars(fields)) section.push_back(bar);
    } else {
        throw std::runtime_error("\"" + key + "\" means nothing here");
    }
}

Score readScore(const std::filesystem::path& file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error("cannot read " + file.string());
    Score score;
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        ++number;
        // A remark after other text needs two spaces before its '#', so that the sharp in a chord
        // such as "F#m7" is not cut off. Without a remark, find gives npos and the whole line
        // stays.
        std::istringstream fields(line.substr(0, line.find("  #")));
        std::string key;
        if (!(fields >> key) || key.front() == '#') continue;
        try {
            readLine(key, fields, score);
        } catch (const std::exception& e) {
            complain(file, number, e.what());
        }
    }
    return score;
}

// Adds what the part plays in this section, from `start` on.
void addSection(Writing& w, char name, const Harmony& chords, double start) {
    const auto own = w.sections.find(name);
    const auto found = own != w.sections.end() ? own : w.sections.find('*');
    // A part that has neither this section nor '*' rests here.
    if (found == w.sections.end()) return;
    const auto& written = found->second;
    const std::string section = std::string("section ") + name;
    // A melody needs a bar for each bar of chords. An accompaniment starts over instead: two
    // written bars are played four times in a section of eight.
    if (w.melody && written.size() != chords.size())
        throw std::runtime_error("a melody of " + section + " has too few or too many bars");
    for (std::size_t bar = 0; bar < chords.size(); ++bar) {
        const double at = start + beats * static_cast<double>(bar);
        try {
            if (w.melody)
                addMelody(written[bar], at, w.strength, w.part.notes);
            else
                addSteps(written[bar % written.size()], chords[bar], at, w.strength, w.picking,
                         w.part.notes);
        } catch (const std::exception& e) {
            throw std::runtime_error(section + ", bar " + std::to_string(bar + 1) + ": " +
                                     e.what());
        }
    }
}

}  // namespace

Tune readTune(const std::filesystem::path& file) {
    Score score = readScore(file);
    Tune& tune = score.tune;
    for (const char name : score.form) {
        // For a section without chords, [] makes an empty entry, which the next line reports.
        const Harmony& chords = score.harmony[name];
        if (chords.empty()) complain(file, 1, std::string("section ") + name + " has no chords");
        try {
            // `bars` counts what came before this section, so after 8 bars the next one starts at
            // beat 32.
            for (Writing& w : score.parts) addSection(w, name, chords, beats * tune.bars);
        } catch (const std::exception& e) {
            complain(file, 1, e.what());
        }
        // Grows only when all parts have their notes, because they all start from the old value.
        tune.bars += static_cast<int>(chords.size());
    }
    for (Writing& w : score.parts) tune.parts.push_back(std::move(w.part));
    // A member of a local is not moved by a plain return; without std::move all notes would be
    // copied.
    return std::move(score.tune);
}

}  // namespace sounds
