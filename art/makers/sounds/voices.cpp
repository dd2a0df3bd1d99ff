/*
 * Lists the spoken clips of the recipe as orders, each with its name, the bytes of its recording,
 * its kind and the work that makes it. A name with a second "-on" recording gives two orders. The
 * work itself, level, runs only when an order is carried out: it cleans the recording and then
 * sets its loudness.
 */
#include "hiss.h"
#include "order.h"
#include "recording.h"
#include "table.h"

#include <algorithm>
#include <cmath>
#include <iostream>

namespace sounds {

namespace {

const std::string more = "…";

// Words that join others keep their loudness in the sentence that they were cut from.
constexpr double joinedGain = 1.15;
constexpr double joinedRange = 3;  // decibels from all others, or it would be missed

Clip level(const std::filesystem::path& recording, bool joins) {
    Clip clip{{readRecording(recording)}};
    apply(Filter::highPass(60), clip.channels.front());
    softenHiss(clip.channels.front());
    if (joins) {
        scale(clip, joinedGain);
        const double louder = loudness(clip) - voiceLoudness;
        // Moves the clip only as far as the allowed range: one that is 5 dB louder than the others
        // is lowered by 2, one that is 2 dB louder stays.
        scale(clip, fromDecibels(std::clamp(louder, -joinedRange, joinedRange) - louder));
        roundPeaks(clip);
    } else {
        setLoudness(clip, voiceLoudness);
    }
    return clip;
}

}  // namespace

std::vector<Order> voiceOrders(const std::filesystem::path& recipes) {
    std::vector<Order> orders;
    for (const Row& row : readTable(recipes / "voices.tsv")) {
        const std::string name = row.at(0), words = row.at(1);
        if (row.at(2) == "creature") continue;  // a part of an effect
        const auto onward = recipes / "voices" / (name + "-on.mp3");
        const bool two = std::filesystem::exists(onward);
        const bool joins = two || words.starts_with(more) || words.ends_with(more);
        const auto recording = recipes / "voices" / (name + ".mp3");
        if (!std::filesystem::exists(recording)) {
            std::cout << "sounds: \"" << words << "\" has no recording" << std::endl;
            continue;
        }
        // The lambda copies what it needs, since the variables of this loop are gone when it runs.
        orders.push_back({name, contents(recording), two ? "word" : "voice",
                          [=] { return level(recording, joins); }});
        if (two)
            orders.push_back(
                {name + "-on", contents(onward), "voice", [=] { return level(onward, true); }});
    }
    return orders;
}

}  // namespace sounds
