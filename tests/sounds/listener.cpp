/*
 * Turns recordings into text with PocketSphinx, which is told beforehand what to expect: a grammar
 * of whole texts in hearOneOf, or a model of word pairs in hearWords. Both go through hear, which
 * first looks up what is already known in heard.tsv, decodes the remaining sounds, shares them out
 * among forked processes and collects their answers through pipes. The order matters there:
 * sounds, recogniser and expectation must be loaded before the forks, because the children work on
 * inherited copies. New answers are added to heard.tsv only when all have arrived.
 */
#include "listener.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <doctest/doctest.h>
#include <pocketsphinx.h>
#include <sphinxbase/err.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <set>
#include <sstream>
#include <thread>
#include <utility>

#include "support/paths.h"
#include "support/text_of.h"

namespace ravoz::test {

namespace {

// Names are put straight behind it, so it has to end in a slash.
const std::string models = "/usr/share/pocketsphinx/model/en-us/";
constexpr int kRate = 16000;  // that the recogniser was trained with

// Words of the game that its dictionary lacks, as people say them.
constexpr std::pair<const char*, const char*> kRareWords[]{
    {"jiri(2)", "Y IH R IY"},
    {"kicheko", "K IH CH EH K OW"},
    {"nineteens", "N AY N T IY N Z"},
    {"octagons", "AA K T AH G AA N Z"},
    {"ovals", "OW V AH L Z"},
    {"paco(2)", "P AA K OW"},
    {"pria", "P R IY AH"},
    {"ralphie", "R AE L F IY"},
    {"ravoz", "R AH V OW Z"},
    {"rhombus", "R AA M B AH S"},
    {"rhombuses", "R AA M B AH S IH Z"},
    {"splish", "S P L IH SH"},
    {"thirteens", "TH ER T IY N Z"},
    {"twelves", "T W EH L V Z"},
    {"xylophones", "Z AY L AH F OW N Z"},
};

std::vector<std::string> split(const std::string& text) {
    std::istringstream in(text);
    return {std::istream_iterator<std::string>(in), {}};
}

// How likely a word is, and how likely it follows another, counted in the texts.
std::string wordOrder(const std::vector<Listener::Clip>& clips) {
    constexpr double kFollowing = 0.5;  // the weight of the order against single words
    std::map<std::string, double> single;
    std::map<std::string, std::map<std::string, double>> after;
    // "the cat" counts the, cat and </s> once each, and the pairs <s> the, the cat and cat </s>.
    // <s> follows nothing and so is missing from the single words.
    for (const auto& clip : clips) {
        std::string last = "<s>";
        for (std::string word : split(clip.words + " </s>")) {
            ++single[word];
            ++after[last][word];
            last = std::move(word);
        }
    }
    double all = 0, pairs = 0;
    // The roots replace the counts: 9 and 1 become 3 and 1, so the rare word's share rises from a
    // tenth to a quarter.
    for (auto& [word, count] : single) all += count = std::sqrt(count);  // rare words count too
    for (const auto& [word, next] : after) pairs += static_cast<double>(next.size());
    std::ostringstream out;
    // The ARPA format wants the number of entries up front. The one added is <s>, which gets its
    // own line below.
    out << "\\data\\\nngram 1=" << single.size() + 1 << "\nngram 2=" << pairs << "\n\n\\1-grams:\n";
    // The weight for pairs that are not listed: they get half of the follower's single share, the
    // same half that is mixed into the listed pairs.
    const double other = std::log10(1 - kFollowing);
    // -99 stands for a probability of zero, as no word leads to the start.
    out << "-99 <s> " << other << "\n";
    for (const auto& [word, count] : single)
        out << std::log10(count / all) << ' ' << word << ' ' << other << "\n";
    out << "\n\\2-grams:\n";
    for (const auto& [word, next] : after) {
        // A follower seen in one of two cases, with a single share of 0.1, gets 0.5 * 0.5 + 0.5 *
        // 0.1 = 0.3.
        double sum = 0;
        for (const auto& [follower, count] : next) sum += count;
        for (const auto& [follower, count] : next)
            out << std::log10(kFollowing * count / sum + (1 - kFollowing) * single[follower] / all)
                << ' ' << word << ' ' << follower << "\n";
    }
    out << "\n\\end\\\n";
    return out.str();
}

std::vector<short> load(const std::string& lead, const std::string& last) {
    // A quarter of a second of a quiet room around each: complete silence confuses it.
    std::vector<short> sound(kRate / 4);
    for (const std::string& name : {lead, last}) {
        if (name.empty()) continue;
        // Mix_LoadWAV converts to the format of the open device, so hear() must have opened it
        // with 16-bit mono at kRate. alen counts bytes, hence its half below.
        Mix_Chunk* chunk = Mix_LoadWAV((assets() / name).c_str());
        REQUIRE_MESSAGE(chunk, name << ": " << Mix_GetError());
        const auto* first = reinterpret_cast<const short*>(chunk->abuf);
        sound.insert(sound.end(), first, first + chunk->alen / 2);
        sound.insert(sound.end(), kRate / 4, 0);
        Mix_FreeChunk(chunk);
    }
    // Faint noise from -8 to 7, taken from the top four bits. It starts from the same number each
    // time, so a recording always gets the same noise.
    unsigned dust = 1;
    for (short& s : sound) {
        dust = dust * 1664525 + 1013904223;
        s = static_cast<short>(s + static_cast<int>(dust >> 28) - 8);
    }
    return sound;
}

// Hears the clips on all cores, each in a process of its own that inherits the loaded recogniser.
// The recording `lead`, if any, goes before each.
void hear(std::vector<Listener::Clip>& clips, const std::string& lead,
          const std::string& expectation, const std::function<void(ps_decoder_t*)>& prepare) {
    const auto memoryFile = assets() / "heard.tsv";
    std::map<std::string, std::string> memory;
    std::ifstream in(memoryFile);
    for (std::string line; std::getline(in, line);)
        if (const auto tab = line.find('\t'); tab != std::string::npos)
            memory[line.substr(0, tab)] = line.substr(tab + 1);
    // The expectation belongs to the key because the same sound may be understood differently when
    // other words are expected. A changed text among the clips therefore has all of them heard
    // anew.
    const auto key = [&](const Listener::Clip& clip) {
        return std::to_string(std::hash<std::string>{}(textOf(assets() / clip.name) + expectation));
    };
    std::vector<Listener::Clip*> unheard;
    for (auto& clip : clips) {
        const auto known = memory.find(key(clip));
        if (known != memory.end())
            clip.heard = known->second;
        else
            unheard.push_back(&clip);
    }
    if (unheard.empty()) return;

    // The dummy driver lets this run on a machine without a sound device.
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    REQUIRE(SDL_InitSubSystem(SDL_INIT_AUDIO) == 0);
    // The last 0 forbids SDL to settle for another format, which load() relies on.
    REQUIRE(Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, 1, 1024, nullptr, 0) == 0);
    std::vector<std::vector<short>> sounds;
    // Keeps the order of unheard, so one number stands for the same clip in both.
    for (const auto* clip : unheard) sounds.push_back(load(lead, clip->name));
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);

    err_set_logfp(nullptr);
    cmd_ln_t* settings = cmd_ln_init(nullptr, ps_args(), 1, "-hmm", (models + "en-us").c_str(),
                                     "-dict", (models + "cmudict-en-us.dict").c_str(), nullptr);
    ps_decoder_t* decoder = ps_init(settings);
    REQUIRE_MESSAGE(decoder, "the recogniser does not start");
    // Has to come before prepare, whose grammar or model may use these words. FALSE puts off
    // updating the search, which prepare sets up anyway.
    for (const auto& [word, phones] : kRareWords) ps_add_word(decoder, word, phones, FALSE);
    prepare(decoder);

    // hardware_concurrency() may return 0 when it does not know.
    const std::size_t cores = std::max(1u, std::thread::hardware_concurrency());
    std::vector<int> pipes;
    for (std::size_t core = 0; core < cores; ++core) {
        int ends[2];
        REQUIRE(pipe(ends) == 0);
        if (fork() == 0) {
            std::string text;
            // With four cores and ten clips, child 1 takes clips 1, 5 and 9. Each answer carries
            // its clip's number, and a clip in which nothing was understood still sends a line.
            for (std::size_t i = core; i < sounds.size(); i += cores) {
                ps_start_stream(decoder);  // forgets the clips before, which depend on the cores
                ps_start_utt(decoder);
                ps_process_raw(decoder, sounds[i].data(), sounds[i].size(), FALSE, TRUE);
                ps_end_utt(decoder);
                const char* heard = ps_get_hyp(decoder, nullptr);
                text += std::to_string(i) + " " + (heard ? heard : "") + "\n";
            }
            // A pipe may take only a part of the text at once.
            for (std::size_t sent = 0; sent < text.size();)
                sent += static_cast<std::size_t>(
                    std::max<ssize_t>(0, write(ends[1], text.data() + sent, text.size() - sent)));
            // Unlike exit, this neither runs the test program's exit handlers nor writes out its
            // buffered output a second time.
            _exit(0);
        }
        // While the parent or a later child held this end open, read() below would never come to
        // the end.
        close(ends[1]);
        pipes.push_back(ends[0]);
    }
    std::string answers;
    // A child whose pipe is full waits for its turn here. None waits for another, as each writes
    // to its own pipe.
    for (const int end : pipes) {
        char part[4096];
        for (ssize_t count; (count = read(end, part, sizeof part)) > 0;)
            answers.append(part, static_cast<std::size_t>(count));
        close(end);
    }
    while (wait(nullptr) > 0) {
    }
    ps_free(decoder);
    cmd_ln_free_r(settings);

    std::istringstream lines(answers);
    std::size_t answered = 0;
    for (std::string line; std::getline(lines, line); ++answered) {
        const auto space = line.find(' ');
        unheard[std::stoul(line.substr(0, space))]->heard = line.substr(space + 1);
    }
    // A child that died leaves its lines out, and the test stops before anything is remembered.
    REQUIRE(answered == unheard.size());
    std::ofstream out(memoryFile, std::ios::app);
    for (const auto* clip : unheard) out << key(*clip) << '\t' << clip->heard << '\n';
}

}  // namespace

void Listener::hearOneOf(std::vector<Clip>& clips) {
    // One word alone is too little to get used to a voice: it ends a sentence, as in the game.
    const std::string lead = "can you touch the ";
    // A set, so that a text shared by several clips does not stand in the grammar twice. For cat
    // and dog the rule ends in "can you touch the (cat | dog)".
    std::set<std::string> texts;
    for (const Clip& clip : clips) texts.insert(clip.words);
    std::string grammar = "#JSGF V1.0;\ngrammar game;\npublic <said> = " + lead + "(";
    for (const std::string& text : texts) grammar += (text == *texts.begin() ? "" : " | ") + text;
    grammar += ");\n";
    hear(clips, "Audio/canYouTouchThe.mp3", grammar, [&](ps_decoder_t* decoder) {
        REQUIRE(ps_set_jsgf_string(decoder, "game", grammar.c_str()) == 0);
        REQUIRE(ps_set_search(decoder, "game") == 0);
    });
    // Done after hear(), so heard.tsv keeps the whole sentence and remembered answers are cut as
    // well.
    for (Clip& clip : clips)
        if (clip.heard.starts_with(lead)) clip.heard.erase(0, lead.size());
}

void Listener::hearWords(std::vector<Clip>& clips) {
    const std::string order = wordOrder(clips);
    hear(clips, "", order, [&](ps_decoder_t* decoder) {
        const auto file = assets() / "heard.lm";
        // The unnamed stream closes at the end of this statement, so the file is complete when the
        // recogniser reads it.
        std::ofstream(file) << order;
        REQUIRE(ps_set_lm_file(decoder, "game", file.c_str()) == 0);
        REQUIRE(ps_set_search(decoder, "game") == 0);
        std::filesystem::remove(file);
    });
}

// A run of other characters becomes one space, and none is left at either end: "Uh-oh, 3 cats!"
// gives "uh oh cats".
std::string plainWords(const std::string& text) {
    std::string plain;
    for (const char c : text) {
        const bool letter = std::isalpha(static_cast<unsigned char>(c)) || c == '\'';
        if (letter)
            plain += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
        else if (!plain.empty() && plain.back() != ' ')
            plain += ' ';
    }
    while (plain.ends_with(' ')) plain.pop_back();
    return plain;
}

}  // namespace ravoz::test
