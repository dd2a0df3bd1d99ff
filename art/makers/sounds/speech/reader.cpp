/*
 * Runs festival inside the program to turn text into phones. The constructor loads the voice and
 * defines the Scheme function phones_of; read calls that function and takes its lines apart into
 * Phones. teach changes the lexicon that phones_of looks words up in, so it counts only for what
 * is read afterwards.
 */
#include "reader.h"

#include <festival/festival.h>
#include <algorithm>
#include <cctype>
#include <sstream>
#include <stdexcept>

namespace sounds {

Reader& Reader::shared() {
    static Reader reader;
    return reader;
}

Reader::Reader() {
    // The 1 loads festival's own start files, which the voice command needs; the other number is
    // the size of the Scheme heap in cells.
    festival_initialize(1, 2'000'000);
    if (!festival_eval_command("(voice_cmu_us_slt_arctic_hts)"))
        throw std::runtime_error("the voice is missing: install festvox-us-slt-hts");
    // Each line: the phone's name, its word's number, its syllable's stress, its context.
    festival_eval_command(R"((define (phones_of text)
        (let ((utt (eval (list 'Utterance 'Text text))) (count 0) (out ""))
          (mapcar (lambda (step) (step utt))
            (list Initialize Text Token_POS Token POS Phrasify Word Pauses Intonation PostLex
                  Duration Int_Targets))
          (mapcar (lambda (w) (set! count (+ 1 count)) (item.set_feat w "nr" count))
            (utt.relation.items utt 'Word))
          (mapcar (lambda (s)
              (set! out (string-append out
                (item.name s) " "
                (format nil "%s" (item.feat s "R:SylStructure.parent.parent.nr")) " "
                (format nil "%s" (item.feat s "R:SylStructure.parent.stress")) " "
                (hts_feats_output_string s))))
            (utt.relation.items utt 'Segment))
          out)))");
    // Entries go into the current lexicon, so words are taught only after the voice is chosen.
    teach("ravoz", "R-AA v-ow-z");
    teach("hmm", "HH-M");
}

void Reader::teach(const std::string& word, const std::string& sounds) {
    std::string syllables;
    std::istringstream in(sounds);
    for (std::string syllable; in >> syllable;) {
        // The first letter alone decides the stress. "R-AA v-ow-z" becomes "((r aa) 1) ((v ow z)
        // 0) ", the form in which festival takes syllables.
        const bool stressed = std::isupper(static_cast<unsigned char>(syllable.front())) != 0;
        for (char& c : syllable)
            c = c == '-' ? ' ' : static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
        syllables += "((" + syllable + ") " + (stressed ? "1) " : "0) ");
    }
    std::string lower = word;
    std::transform(lower.begin(), lower.end(), lower.begin(), ::tolower);
    // The nil stands where a part of speech could be, so the entry is not tied to one.
    festival_eval_command(("(lex.add.entry '(\"" + lower + "\" nil (" + syllables + ")))").c_str());
}

std::vector<Phone> Reader::read(const std::string& text) {
    std::string command = "(phones_of \"" + text + "\")";
    std::istringstream lines(get_c_string(leval(read_from_string(command.data()), NIL)));
    std::vector<Phone> phones;
    for (std::string line; std::getline(lines, line);) {
        std::istringstream fields(line);
        Phone phone;
        std::string start, end, stress;
        // Start and end are read only to get past them to the context.
        fields >> phone.name >> phone.word >> stress >> start >> end >> phone.context;
        phone.stressed = stress == "1";
        phones.push_back(phone);
    }
    // With a pause at the front and at the end, three phones are the least that hold a sound.
    if (phones.size() < 3) throw std::runtime_error("nothing to say in \"" + text + "\"");
    return phones;
}

}  // namespace sounds
