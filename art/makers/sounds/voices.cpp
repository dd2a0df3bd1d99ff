#include "order.h"
#include "speech/voice.h"
#include "table.h"

#include <algorithm>
#include <map>
#include <memory>
#include <stdexcept>

namespace sounds {

namespace {

const std::string more = "…";
// A little more head than the model has: warmer, and strangers understand more of it.
constexpr double headSize = 1.05;

struct Saying {
    std::string words, sounds;
    Manner manner;
    double limit = 0;  // in ms; 0: none
    Line line;
};

std::map<std::string, Manner> readManners(const std::filesystem::path& file) {
    std::map<std::string, Manner> manners;
    for (const Row& row : readTable(file)) {
        Manner m;
        m.size = headSize;
        m.speed = number(file, row.line, row.at(1));
        m.slowest = number(file, row.line, row.at(2));
        m.pitch = number(file, row.line, row.at(3));
        m.liveliness = number(file, row.line, row.at(4));
        if (!row.at(5).empty()) m.ending = number(file, row.line, row.at(5));
        manners[row.at(0)] = m;
    }
    return manners;
}

// Reads the words inside a sentence when another clip goes before or after them: "Touch the …" ends
// as in "Touch the house".
Line read(const Saying& saying) {
    Reader& reader = Reader::shared();
    std::string words = saying.words;
    const bool before = words.starts_with(more + " "), after = words.ends_with(" " + more);
    if (before) words.replace(0, more.size(), "five");
    if (after) words.replace(words.size() - more.size(), more.size(), "house");
    if (!saying.sounds.empty())
        reader.teach(words.substr(0, words.find_last_not_of(".?!") + 1), saying.sounds);
    Line line;
    line.phones = reader.read(words);
    if (before) line.first = 2;
    if (after) line.last = line.phones[line.phones.size() - 2].word - 1;
    return line;
}

// A "p" begins far softer than it goes on. A vowel begins at once: a soft beginning would sound
// like an "n", and eighty like ninety.
void trimSpeech(Samples& samples, const Line& line) {
    const auto first = std::find_if(line.phones.begin(), line.phones.end(), [&](const Phone& p) {
        return p.word >= line.first && p.word > 0;
    });
    const bool vowel = std::string("aeiou").contains(first->name.front());
    trim(samples, vowel ? 26 : 55, 60);
}

Clip speak(const Saying& saying) {
    static thread_local Voice voice;
    const double most = saying.limit > 0 ? saying.limit - 10 : 1e9;
    Manner manner = saying.manner;
    Clip clip;
    // The next clip begins at a fixed time. One that would be cut off is said faster until it fits;
    // one that would leave a long gap is said a little slower.
    for (int i = 0; i < 12; ++i) {
        Samples s = voice.speak(saying.line, manner);
        apply(Filter::highPass(80), s);
        apply(Filter::lowShelf(250, 1), s);
        apply(Filter::highShelf(3000, 1.5), s);
        trimSpeech(s, saying.line);
        fadeIn(s, 2);
        fadeOut(s, saying.words.ends_with(more) ? 8 : 50);
        clip.channels = {std::move(s)};
        if (i == 0 && saying.limit > 0 && clip.milliseconds() < 0.9 * most &&
            manner.slowest < manner.speed) {
            manner.speed =
                std::max(manner.slowest, manner.speed * clip.milliseconds() / (0.92 * most));
            continue;
        }
        if (clip.milliseconds() <= most) break;
        manner.speed *= std::max(1.01, clip.milliseconds() / most);
        if (i == 11) throw std::runtime_error("\"" + saying.words + "\" is too long for its limit");
    }
    setLoudness(clip, voiceLoudness);
    return clip;
}

}  // namespace

std::vector<Order> voiceOrders(const std::filesystem::path& recipes) {
    const auto file = recipes / "voices.tsv";
    const auto manners = readManners(recipes / "manners.tsv");
    std::vector<Order> orders;
    for (const Row& row : readTable(file)) {
        const auto saying = std::make_shared<Saying>();
        saying->words = row.at(1);
        const auto manner = manners.find(row.at(2));
        if (manner == manners.end())
            complain(file, row.line, "there is no manner \"" + row.at(2) + "\"");
        const Manner& m = saying->manner = manner->second;
        if (!row.at(3).empty()) saying->limit = number(file, row.line, row.at(3));
        saying->sounds = row.at(4);
        if (!row.at(5).empty()) {
            const double faster = number(file, row.line, row.at(5));
            saying->manner.speed *= faster;
            saying->manner.slowest *= faster;
        }
        Order order{row.at(0), {}};
        for (const std::string& f : row.fields) order.recipe += f + "\t";
        for (const double d : {m.speed, m.slowest, m.pitch, m.liveliness, m.ending.value_or(99)})
            order.recipe += std::to_string(d) + " ";
        order.prepare = [saying] { saying->line = read(*saying); };
        order.make = [saying] { return speak(*saying); };
        orders.push_back(std::move(order));
    }
    return orders;
}

}  // namespace sounds
