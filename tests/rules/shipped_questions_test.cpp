/*
 * Deals each question game of the packs 200 times and has a reader, who sees just what a child
 * sees, judge the cards. Games are gathered from the fixed levels and the random pools, and a card
 * passes where the reader and the round agree about it. On the way the words that are spoken go
 * into one set, and after the last pack they are looked up among the recorded voices.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "content/pack_loading.h"
#include "content/tables/level_details.h"
#include "rules/equations/equation_deal.h"
#include "rules/questions/questions.h"
#include "rules/reader.h"
#include "support/paths.h"
#include "support/spoken.h"

namespace ravoz {

namespace {

const std::filesystem::path kContent = test::source() / "content";

struct Shipped {
    std::string place;
    GameEntry record;
};

// Every game of a pack that asks a question, of its levels and of the pools of its random levels.
std::vector<Shipped> questionsOf(const PackContent& pack) {
    std::vector<Shipped> all;
    auto add = [&](const std::string& place, const std::vector<GameEntry>& games) {
        for (std::size_t i = 0; i < games.size(); ++i) {
            const GameType type = games[i].gameType;
            // Other game types are passed over, but the place keeps the number the game has in its
            // own list, counted from 1.
            if (type == GameType::question || type == GameType::sequence ||
                type == GameType::counting)
                all.push_back({place + "/game" + std::to_string(i + 1), games[i]});
        }
    };
    for (int level = 1; level <= pack.numFixedLevels(); ++level)
        add("level" + std::to_string(level), pack.gamesOf(level));
    for (const auto& [name, pool] : pack.randomGameDetails) add(name, pool);
    return all;
}

}  // namespace

TEST_CASE("every shipped question can be answered, and by its right cards alone") {
    const LevelDetails details = loadLevelDetails(kContent);
    const ImageSets& sets = details.imageSets;
    std::set<std::string> words;
    auto note = [&](const Speech& speech) {
        for (const SpeechStep& step : speech)
            if (step.clip == SpeechStep::Clip::Word) words.insert(step.word);
    };
    int questions = 0;
    for (PackId id : kAllPacks) {
        const PackContent pack = loadPack(kContent, id);
        const PackTraits& traits = packTraits(id);
        for (const auto& [place, record] : questionsOf(pack)) {
            const std::string where = std::string(packFolder(id)) + "/" + place;
            CAPTURE(where);
            // The memories and the generator live as long as one game, so a later deal meets what
            // earlier ones left behind. The fixed 17 makes a failure come back in the next run.
            QuestionMemory memory;
            EquationMemory equations;
            Rng rng(17);
            ++questions;
            for (int seed = 0; seed < 200; ++seed) {
                const QuestionDraw draw{record, traits, sets, memory, rng};
                // A sum takes two steps: the question gives a total and its numbers, and the
                // equation is dealt from these. Both must succeed; its cards are not put to the
                // reader and its words are not noted.
                if (asksForSum(record)) {
                    const auto asked = makeSumQuestion(draw);
                    REQUIRE_MESSAGE(asked.has_value(), asked.error().why);
                    const auto sum =
                        dealSum(asked->total, asked->numbers, record, traits, sets, equations, rng);
                    REQUIRE_MESSAGE(sum.has_value(), sum.error().why);
                    continue;
                }
                const auto round = makeRound(draw);
                REQUIRE_MESSAGE(round.has_value(), round.error().why);
                if (round->across == 0)
                    REQUIRE(int(round->choices.size()) ==
                            (record.sequence ? record.sequence->numChoices.maybe().value_or(0)
                                             : record.questions->numChoices));
                for (const Choice& card : round->choices) {
                    // This fails both ways: for a right card the reader would not take, and for a
                    // wrong one that answers as well.
                    REQUIRE(card.right == test::answers(*round, card, sets));
                    if (card.right) note(card.speech);  // a wrong one is never read
                }
                for (const Speech& speech : round->instruction.ways) note(speech);
            }
        }
    }
    // Without any games the loops above would pass unnoticed. Games are counted here, not deals.
    CHECK(questions > 100);
    // Words are named by pictures; a few have a sound of another name, and animals call.
    std::set<std::string> own{"trueSound", "falseSound", "greater", "less",
                              "equal",     "add",        "subtract"};
    own.insert(sets.whatAnimalSoundList.begin(), sets.whatAnimalSoundList.end());
    for (const std::string& word : words) {
        CAPTURE(word);
        CHECK((own.contains(word) || test::hasVoice(details.voiceOf(word))));
    }
}

}  // namespace ravoz
