// The recordings of the voice belong to what stands in the table of its lines.
#include <doctest/doctest.h>
#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "recording.h"
#include "support/paths.h"
#include "table.h"

using namespace ravoz;

namespace {

const auto recipes = test::source() / "art/sounds";

// Tells the line that the recording was made from: tools/record has written it into the file.
std::string tagOf(const std::filesystem::path& recording) {
    // libsndfile wants the format to be zero when a file is opened for reading.
    SF_INFO info{};
    const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file(
        sf_open(recording.c_str(), SFM_READ, &info), sf_close);
    // A file that cannot be opened or has no comment gives "", which never equals a hash written
    // in digits.
    const char* tag = file ? sf_get_string(file.get(), SF_STR_COMMENT) : nullptr;
    return tag ? tag : "";
}

// Leaves out the first field, the recording's name, so a line can be renamed along with its file
// without being recorded again. Fields, order and tabs must match what was hashed for the file.
std::string tagOf(const sounds::Row& row) {
    std::string line;
    for (std::size_t i = 1; i < row.fields.size(); ++i) line += (i > 1 ? "\t" : "") + row.fields[i];
    return std::to_string(sounds::hash(line));
}

// Before it is as loud as a hundredth of its loudest moment.
double silenceBefore(const sounds::Samples& samples) {
    // Compares sizes without their sign, as the loudest moment may lie below zero.
    const auto loud = [](float a, float b) { return std::abs(a) < std::abs(b); };
    // Needs at least one sample; the test makes sure of it before calling.
    const float most = std::abs(*std::ranges::max_element(samples, loud));
    const auto first =
        std::ranges::find_if(samples, [&](float s) { return std::abs(s) > most / 100; });
    // In milliseconds: at a rate of 48000, a first loud sample at 960 would give 20. If all
    // samples are zero, the whole length counts as silence.
    return 1000 * static_cast<double>(first - samples.begin()) / sounds::rate;
}

}  // namespace

TEST_CASE("every line of the voice has its recording, and every recording its line") {
    // Manners whose seventh field is filled. Lines spoken in one of them need a second recording,
    // with "-on" in its name.
    std::set<std::string> twoReadings;
    for (const sounds::Row& manner : sounds::readTable(recipes / "manners.tsv"))
        if (!manner.at(6).empty()) twoReadings.insert(manner.at(0));

    std::set<std::string> belonging;
    for (const sounds::Row& row : sounds::readTable(recipes / "voices.tsv"))
        for (const std::string ending : {"", "-on"}) {
            if (!ending.empty() && !twoReadings.contains(row.at(2))) continue;
            const std::string name = row.at(0) + ending + ".mp3";
            // Noted even if the file is missing. The loop over the folder below then finds the
            // files that no line has asked for.
            belonging.insert(name);
            const auto recording = recipes / "voices" / name;
            if (!std::filesystem::exists(recording))
                FAIL_CHECK("\"" << row.at(1) << "\" has no recording: tools/record makes it");
            else
                CHECK_MESSAGE(
                    tagOf(recording) == tagOf(row),
                    name << " was recorded before its line changed: tools/record makes it anew");
        }
    for (const auto& file : std::filesystem::directory_iterator(recipes / "voices"))
        CHECK_MESSAGE(belonging.contains(file.path().filename()), file.path().filename()
                                                                      << " belongs to no line");
}

TEST_CASE("the recordings are about equally loud and begin at once") {
    std::map<std::string, double> loudness;
    for (const auto& file : std::filesystem::directory_iterator(recipes / "voices")) {
        const std::string name = file.path().filename();
        const sounds::Samples samples = sounds::readRecording(file);
        REQUIRE_MESSAGE(!samples.empty(), name << " is empty");
        CHECK_MESSAGE(silenceBefore(samples) < 30, name << " begins with silence");
        loudness[name] = sounds::loudness({{samples}});
    }
    std::vector<double> sorted;
    for (const auto& [name, db] : loudness) sorted.push_back(db);
    std::ranges::sort(sorted);
    // The middle value, which a few recordings that are far too loud or too quiet hardly move, as
    // they would an average. Of four values it is the third.
    const double usual = sorted.at(sorted.size() / 2);
    // Works in both directions: a recording that is too quiet is reported with a negative number.
    for (const auto& [name, db] : loudness)
        CHECK_MESSAGE(std::abs(db - usual) < 6,
                      name << " is " << db - usual << " dB louder than the others");
}
