/*
 * A simulated child plays the game in a headless world, and what was heard is judged afterwards.
 * open() leads to the map, then playLevel() and comeBack() take turns; a screen that does not come
 * in time ends the run with an exception. Meanwhile look() notes places and questions in each
 * frame, and the playing methods note their picks. clips() joins the audio log with the table of
 * words, and score() and faults() set these clips against the notes by time.
 */
#include "game/hearing.h"

#include "content/number_words.h"
#include "game/child.h"
#include "support/paths.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace ravoz::test {

namespace {

constexpr Millis kScreenComes{20s}, kGivesUp{150s};
constexpr Millis kStillness{4s};            // nobody speaks, and nothing happens
constexpr Millis kJoint{60};                // words of one sentence may touch
constexpr Millis kThinks{900}, kSure{600};  // how long it is still before it has heard everything

HeadlessOptions machine() {
    HeadlessOptions options;
    options.resources = assets();
    return options;
}

// It hands back the same engine so that it can stand in the initialiser of math: the log is then
// switched on before the game is built, and no early sound is lost.
Engine& listening(Engine& engine) {
    dynamic_cast<SilentAudio&>(engine.audio()).keepHeard = true;
    return engine;
}

std::string seconds(Millis time) {
    char text[16];
    std::snprintf(text, sizeof text, "%7.2f", time.count() / 1000);
    return text;
}

}  // namespace

// Each row holds a file and its words with a tab between them. Empty lines and those with "#" in
// front are skipped, and of two rows for one file the later counts.
std::map<std::string, std::string> spokenWords() {
    std::map<std::string, std::string> words;
    std::ifstream table(source() / "art/sounds/voices.tsv");
    for (std::string line; std::getline(table, line);) {
        std::istringstream fields(line);
        std::string file, said;
        if (line.starts_with('#') || !std::getline(fields, file, '\t')) continue;
        std::getline(fields, said, '\t');
        words["Audio/" + file + ".mp3"] = said;
    }
    return words;
}

Hearing::Hearing(Manner manner, std::uint64_t seed, Version version)
    : world(machine()),
      math(listening(world.engine()),
           {.content = source() / "content", .version = std::move(version), .seed = seed}),
      manner_(manner),
      words_(spokenWords()),
      rng_(seed),
      scope_(world.engine()) {
    // Registered in the body, when all members that look() uses exist.
    scope_.eachFrame([this] { look(); });
}

void Hearing::note(Note::Kind kind, std::string text) {
    notes_.push_back({kind, world->now(), std::move(text)});
}

void Hearing::look() {
    PlayScene& play = math.play();
    const MenuState& menu = math.game.menu;
    std::string place = menu.currentState;
    if (menu.onMap())
        place = "map";
    else if (place == "select")
        place = menu.currentSelectState;
    if (play.playing()) {
        place = "level " + std::to_string(play.currentLevel()->place.number);
        // Once a game is over neither place nor question is noted; place_ and asked_ stay as they
        // were, so what comes next is still seen as a change.
        if (play.currentGameOver()) return;
        if (const GameEntry* record = play.currentRecord())
            place += ", game " + std::to_string(play.curGame()) + " (" + kindOf(*record) + ")";
    }
    if (place != place_) note(Note::Kind::place, place_ = place);
    const std::string asked =
        math.game.layers.questionText->text() + " " + math.game.layers.questionTextTwo->text();
    // A blank screen is remembered though not noted, so a question that returns after it is noted
    // a second time.
    if (asked == asked_) return;
    asked_ = asked;
    if (asked != " ") note(Note::Kind::asked, asked);
}

void Hearing::waitFor(const std::string& what, Millis atMost, const std::function<bool()>& there) {
    if (!world.passUntil(there, atMost)) throw std::runtime_error("it never comes to " + what);
}

void Hearing::touch(const std::string& name) {
    const NodeRef thing = world.find(name);
    if (!thing) throw std::runtime_error("not on the screen: " + name);
    // The note comes before the touch, so that its time is not later than the end of a voice which
    // the touch cuts off. faults() relies on this order.
    note(Note::Kind::pick, "touches " + name);
    world.touch(thing->stageBounds().centre());
}

bool Hearing::speaking() const {
    const auto& heard = dynamic_cast<const SilentAudio&>(math.game.engine.audio()).heard();
    return std::ranges::any_of(
        heard, [this](const auto& one) { return !one.end && words_.contains(one.file); });
}

// The silence must last 600 + 900 = 1500 ms without a break, for each voice sets it back to zero.
// The end of the game stops the waiting, as there is nothing left to touch.
void Hearing::hearOut() {
    if (manner_ == Manner::hasty) return;
    Millis still{0};
    while (still < kSure + kThinks && !math.play().currentGameOver()) {
        world.pass(kFrame);
        still = speaking() ? 0ms : still + kFrame;
    }
}

void Hearing::open(int finished) {
    const MenuState& menu = math.game.menu;
    const auto at = [&menu](const char* state) {
        return [&menu, state] { return menu.currentState == state && menu.buttonsActive; };
    };
    waitFor("the title", kScreenComes, at("title"));
    hearOut();
    touch("play");
    waitFor("the chooser", kScreenComes, at("select"));
    hearOut();
    touch("Second");
    // With finished at 3, levels 1, 2 and 3 are completed; with 0, none. This is done before
    // waiting for the map.
    for (int level = 1; level <= finished; ++level)
        math.game.packs.levels.complete({MapPlace::Kind::level, level});
    waitFor("the map", kScreenComes, [&] { return menu.onMap() && menu.buttonsActive; });
    hearOut();
}

void Hearing::playGame() {
    const Millis begun = world->now();
    for (hearOut(); !math.play().currentGameOver(); hearOut()) {
        if (world->now() - begun > kGivesUp) throw std::runtime_error("this game cannot be won");
        LevelGame& game = *math.play().currentGame();
        // The items are fetched anew in each round, since a pick may have changed which are
        // available and which are right.
        const auto items = game.cursorField().items;
        std::vector<std::size_t> right, wrong;
        for (std::size_t i = 0; i < items.size(); ++i)
            if (items[i].available) (game.isRight(i) ? right : wrong).push_back(i);
        // Nothing can be picked yet. A frame has to pass here, because a hasty child does not wait
        // in hearOut() and the clock would stand still.
        if (!math.game.menu.buttonsActive || right.empty()) {
            world.pass(kFrame);
            continue;
        }
        // Where there is a wrong card, about one pick in six goes to it.
        const bool mistaken = !wrong.empty() && rng_.oneIn(6);
        const std::size_t item = rng_.pick(mistaken ? wrong : right);
        note(Note::Kind::pick, mistaken ? "picks a wrong card" : "picks a right card");
        world.touch(items[item].node->toStage());
    }
}

// The level may already be running after comeBack(), and then the host is not touched.
void Hearing::playLevel() {
    PlayScene& play = math.play();
    if (!play.playing()) {
        note(Note::Kind::pick, "touches the host");
        world.touch({256, 192});
    }
    const auto ready = [&] {
        return play.currentGame() && !play.currentGameOver() && math.game.menu.buttonsActive;
    };
    waitFor("the first game", kScreenComes, ready);
    while (play.playing()) {
        playGame();
        // The level may end instead of bringing another game; then the wait is over and so is the
        // loop.
        waitFor("the next game", kScreenComes, [&] { return !play.playing() || ready(); });
    }
}

void Hearing::comeBack() {
    const MenuState& menu = math.game.menu;
    waitFor("the map or the next level", kScreenComes,
            [&] { return math.play().playing() || (menu.onMap() && menu.buttonsActive); });
}

std::vector<Hearing::Clip> Hearing::clips() {
    std::vector<Clip> clips;
    const auto& audio = dynamic_cast<const SilentAudio&>(math.game.engine.audio());
    for (const SilentAudio::Heard& one : audio.heard()) {
        const auto words = words_.find(one.file);
        // A clip counts as cut only if more than 60 ms are missing: of 1000 ms, one stopped at 930
        // is cut and one stopped at 950 is whole. The end is read only after one.cut has been
        // found true. A clip that still sounds ends now.
        clips.push_back({.file = one.file,
                         .words = words == words_.end() ? "" : words->second,
                         .channel = one.channel,
                         .start = one.start,
                         .end = one.end.value_or(math.game.engine.now()),
                         .cut = one.cut && *one.end - one.start <
                                               math.game.sounds.file(one.file)->length - kJoint,
                         .music = one.channel >= 1 && one.channel <= 3});
    }
    return clips;
}

std::string Hearing::score() {
    std::ostringstream text;
    auto note = notes_.begin();
    const auto write = [&](const Note& one) {
        switch (one.kind) {
            case Note::Kind::place: text << "\n" << seconds(one.at) << "  == " << one.text; break;
            case Note::Kind::asked: text << seconds(one.at) << "  reads: " << one.text; break;
            case Note::Kind::pick: text << seconds(one.at) << "  -- " << one.text; break;
        }
        text << "\n";
    };
    // Notes and clips are both in order of time. A note of the same moment as a clip is written
    // before it, and those after the last clip follow at the end.
    for (const Clip& clip : clips()) {
        for (; note != notes_.end() && note->at <= clip.start; ++note) write(*note);
        text << seconds(clip.start) << " " << seconds(clip.end) << (clip.cut ? "|" : " ") << " "
             << (clip.channel < 10 ? " " : "") << clip.channel << "  ";
        if (clip.voice())
            text << "\"" << clip.words << "\"";
        else
            text << "        " << (clip.music ? "music " : "") << clip.file;
        text << "\n";
    }
    for (; note != notes_.end(); ++note) write(*note);
    return text.str();
}

// The plain words of a text: "Which 2 numbers add up to 15?" is "which two numbers add up to
// fifteen".
std::string plainWords(const std::string& text) {
    std::string plain;
    for (std::size_t at = 0; at < text.size();) {
        const auto isDigit = [&](std::size_t i) {
            return i < text.size() && std::isdigit(text[i]);
        };
        // Numbers above 100 are split: 115 gives "one hundred " and the word for 15, while 200
        // gives "two hundred" alone, as its remainder is 0. 100 itself goes to numberWord() whole.
        if (isDigit(at)) {
            int number = 0;
            for (; isDigit(at); ++at) number = 10 * number + (text[at] - '0');
            std::string said;
            if (number > 100) said = numberWord(number / 100) + " hundred ";
            if (number <= 100 || number % 100)
                said += numberWord(number <= 100 ? number : number % 100);
            // A capital inside a number word starts a new word, so "twentyFive" would become
            // "twenty five".
            for (const char c : said) {
                if (std::isupper(c)) plain += ' ';
                plain += char(std::tolower(c));
            }
            continue;
        }
        // A hyphen parts words like a space. Other signs vanish without a gap, so "don't" becomes
        // "dont".
        const char c = text[at++];
        if (std::isalpha(c))
            plain += char(std::tolower(c));
        else if (c == ' ' || c == '-')
            plain += ' ';
    }
    // Reading word by word leaves single spaces between words and none at the ends.
    std::istringstream words(plain);
    plain.clear();
    for (std::string word; words >> word;) plain += (plain.empty() ? "" : " ") + word;
    return plain;
}

// "tooth brushes" are toothbrushes.
std::string letters(std::string words) {
    std::erase(words, ' ');
    return words;
}

// It gathers the voices on channel 11 from the question up to the next pick, or to the end if none
// follows. They may begin two frames early, as the screen is only looked at once a frame.
std::string Hearing::told(Millis from) {
    const auto pick = std::ranges::find_if(notes_, [from](const Note& note) {
        return note.at > from && note.kind == Note::Kind::pick;
    });
    std::string said;
    for (const Clip& clip : clips())
        if (clip.voice() && clip.channel == 11 && clip.start >= from - 2 * kFrame &&
            (pick == notes_.end() || clip.start < pick->at))
            said += clip.words + " ";
    return plainWords(said);
}

std::vector<std::string> Hearing::faults() {
    std::vector<std::string> faults;
    const auto fault = [&](Millis at, const std::string& what) {
        std::string place;
        // The last place noted up to that moment wins, so the loop runs through all notes.
        for (const Note& note : notes_)
            if (note.at <= at && note.kind == Note::Kind::place) place = note.text;
        faults.push_back(seconds(at) + " " + place + ": " + what);
    };
    // Kept in one vector, because clips() builds a new one each time and last points into it.
    const auto clips = this->clips();
    const auto picked = [this](Millis from, Millis to) {
        return std::ranges::any_of(notes_, [=](const Note& note) {
            return note.kind == Note::Kind::pick && note.at >= from && note.at <= to;
        });
    };
    const Clip* last = nullptr;
    Millis heard{0};
    for (const Clip& clip : clips) {
        if (clip.music) continue;
        // Music does not break a silence. If the last sound ends at 10 s and the next begins at
        // 14.5 s, the gap of 4.5 s is reported at 10 s.
        if (clip.start - heard > kStillness)
            fault(heard, "nothing is heard for" + seconds(clip.start - heard) + " s");
        // A short sound may end before a longer one that began earlier, so the latest end counts.
        heard = std::max(heard, clip.end);
        if (!clip.voice()) continue;
        if (last && last->end > clip.start + kJoint)
            fault(clip.start, "\"" + clip.words + "\" over \"" + last->words + "\"");
        // A cut is forgiven if the child picked something in the 150 ms before it.
        if (clip.cut && !picked(clip.end - 150ms, clip.end))
            fault(clip.end, "\"" + clip.words + "\" is cut off");
        // The voice that ends last is kept. Otherwise a short one spoken within a long one would
        // hide that the long one also runs into the next.
        if (!last || clip.end > last->end) last = &clip;
    }
    for (const Note& note : notes_) {
        if (note.kind != Note::Kind::asked) continue;
        const std::string wanted = plainWords(note.text), said = told(note.at);
        // Only the letters are compared, as the voices may part words differently from the screen.
        // A question to which nothing is said is a fault too.
        if (letters(wanted) != letters(said))
            fault(note.at, "it asks \"" + wanted + "\" and says \"" + said + "\"");
    }
    return faults;
}

}  // namespace ravoz::test
