/*
 * Runs the built program as a separate process and plays it from outside, by keys and clicks on a
 * test desk, watching for named pictures to learn how far it has come. Program lays out a folder,
 * starts the process from it and later reads errors and saved progress there; Visit adds the desk
 * whose display the process needs. The played cases end in Visit::close(). The last two cases use
 * no desk and check how a wrong version file or edition is refused.
 */
#include "program/desk.h"
#include "support/paths.h"
#include "support/text_of.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <fstream>

using namespace ravoz;
namespace fs = std::filesystem;

namespace {

// The built program in a folder of its own, shipped with this version file, for a new player.
class Program {
public:
    // folder_ is built before process_, so install() and the paths here can use it. XDG_DATA_HOME
    // points into that folder, which is where hasSavedProgress() looks.
    explicit Program(const fs::path& version, const std::string& display = "")
        : process_({install(version), version},
                   {.environment = {"DISPLAY=" + display, "SDL_AUDIODRIVER=dummy",
                                    "XDG_DATA_HOME=" + folder_.path().string(),
                                    "DBUS_SESSION_BUS_ADDRESS=disabled:",
                                    "ASAN_OPTIONS=detect_leaks=0"},  // X and SDL keep some
                    .errors = folder_.path() / "errors"}) {}

    int status() {
        test::waitFor("the program to end", [this] { return process_.status().has_value(); });
        return *process_.status();
    }
    std::string errors() const { return test::textOf(folder_.path() / "errors"); }
    // The iterator throws if the ravoz-math folder was not made, so then the case fails by an
    // exception and not by a false.
    bool hasSavedProgress() const {
        return std::ranges::any_of(
            fs::directory_iterator(folder_.path() / "ravoz-math"), [](const auto& file) {
                return file.path().filename().string().starts_with("levelData") &&
                       test::textOf(file).contains("not completed");
            });
    }

    // Does something again and again until it shows. Nothing depends on how quick the machine is:
    // what comes too early is ignored, and what comes once too often only leads further.
    void until(const std::string& what, const std::function<bool()>& shows,
               const std::function<void()>& act) {
        // act() runs only after shows() was false, and the comma makes that round false as well,
        // so its effect is looked for in the next round.
        test::waitFor(what, [&] {
            // A program that has ended can show nothing more, so the wait breaks off with the
            // program's own error text.
            if (process_.status()) throw std::runtime_error("it has ended: " + errors());
            return shows() || (act(), false);
        });
    }

private:
    std::string install(const fs::path& version) const {
        const fs::path game = folder_.path() / "game";
        fs::create_directories(game / "assets");
        // version.txt is left out because copy_file below refuses a target that exists. The assets
        // folder has to be an absolute path, as a relative link target is looked up from the
        // link's own place.
        for (const auto& part : fs::directory_iterator(test::assets()))
            if (part.path().filename() != "version.txt")
                fs::create_symlink(part, game / "assets" / part.path().filename());
        fs::copy_file(version, game / "assets/version.txt");
        fs::copy_file(RAVOZ_PROGRAM, game / "ravoz-math");
        return game / "ravoz-math";
    }

    // Must stand before process_: it is filled before the process starts, and destroyed after the
    // process has been ended.
    const test::TemporaryFolder folder_;
    test::Process process_;
};

struct Visit {
    explicit Visit(const std::string& edition)
        : program(test::source() / "editions" / (edition + ".txt"), desk.display()) {}

    void pressUntil(const std::string& key, const std::string& what,
                    const std::function<bool()>& shows) {
        program.until(what, shows, [&] { desk.press(key); });
    }
    void close() {
        desk.closeWindow();
        // status() waits for the end, so the checks after it read files that the program no longer
        // writes.
        CHECK(program.status() == 0);
        CHECK(program.errors() == "");
        CHECK(program.hasSavedProgress());
    }

    test::Desk desk;
    Program program;
};

void playByKeys(const std::string& edition) {
    Visit visit(edition);
    test::Desk& desk = visit.desk;
    const auto hand = [&] { return desk.sees("cursorHand"); };
    const auto inGame = [&] { return desk.sees("fireTVRepeatButton").has_value(); };
    visit.pressUntil("Up", "the grade chooser", [&] { return hand().has_value(); });
    // While no hand is seen, the fallback counts as not there yet. In the next step it is x = 350,
    // which is not below 350.
    visit.pressUntil("Right", "the hand on the right",
                     [&] { return hand().value_or(Vec2{}).x > 350; });
    visit.pressUntil("Left", "the hand on the left",
                     [&] { return hand().value_or(Vec2{350}).x < 350; });
    visit.pressUntil("Return", "a game", inGame);
    visit.pressUntil("Escape", "the chooser again",
                     [&] { return desk.sees("grade2Button").has_value(); });
    visit.close();
}

}  // namespace

// These pass in real time, so each is run by itself, beside all others.
TEST_CASE("the program is played with a mouse" * doctest::skip()) {
    Visit visit("desktop");
    test::Desk& desk = visit.desk;
    visit.program.until(
        "the exit button", [&] { return desk.sees("exitButton").has_value(); }, [] {});
    visit.program.until(
        "a game", [&] { return desk.sees("replayInstructionsButton").has_value(); },
        // In the middle are the title's large button and the map's first host.
        [&] {
            desk.click(desk.sees("grade2Button").value_or(Vec2{256, 192}));
        });
    visit.program.until(
        "the chooser again", [&] { return desk.sees("grade2Button").has_value(); },
        // Down there only the title takes a click.
        [&] {
            desk.click(desk.sees("backButton").value_or(Vec2{256, 340}));
        });
    visit.close();
}

TEST_CASE("the program is played with a keyboard" * doctest::skip()) { playByKeys("controller"); }

TEST_CASE("the program is played with a remote" * doctest::skip()) { playByKeys("tv"); }

TEST_CASE("a mistake in the version file ends the program with one sentence") {
    const test::TemporaryFolder folder;
    const fs::path file = folder.path() / "mine.txt";
    std::ofstream(file) << "appStore Mac\ninTestMode maybe\n";
    // The mistake is in the second line, hence the ":2:" below. The exact comparison also rules
    // out further error output.
    Program program(file);
    CHECK(program.status() == 1);
    CHECK(program.errors() ==
          file.string() + ":2: inTestMode must be true or false, not \"maybe\".\n");
}

TEST_CASE("an edition that does not exist is refused before anything is built") {
    const test::TemporaryFolder folder;
    const fs::path errors = folder.path() / "errors";
    CHECK(test::Process({test::source() / "run", "toaster"}, {.errors = errors}).wait() == 1);
    CHECK(
        test::textOf(errors).starts_with("\"toaster\" is neither a file nor one of the editions"));
}
