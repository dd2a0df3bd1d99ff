/*
 * Draws what a question or equation is about and fits it on the band. draw() sends the board to
 * the matching function of Drawing, which adds nodes around the middle of things_ and returns the
 * size they take. That size is kept in drawn_; fit() turns it into a scale and enter() slides band
 * and things in from opposite sides. Drawing also fills blanks_, items_ and hidden_, which the
 * game later uses to land cards, make items speak or uncover a number. A resize only fits again,
 * without drawing.
 */
#include "play/games/board_view.h"

#include "app/tunables.h"
#include "play/games/card_face.h"

#include <algorithm>
#include <optional>
#include <string>
#include <variant>

namespace ravoz {

namespace {

constexpr Millis kSlide{700};
constexpr double kOffScreen = 900, kBandWidth = 900;
constexpr double kBandHeight = 112, kMargin = 9;  // of the band, above and below what stands on it
constexpr double kQuestionRoom = 47;              // from the top of the screen, for two lines
constexpr double kRoom = 476;                     // for what stands on it, on the narrowest screen

// Sizes on the band before it is fitted. Pictures of signs are wider than what is seen of them.
constexpr double kNumber = 60, kSignWidth = 30, kSymbol = 50;
constexpr Size kBlank{64, 77.8};
constexpr double kGap = 21, kItemGap = 30, kPictureGap = 16;
constexpr double kLargestThings = 1.35;
constexpr double kTakenAway = 0.7;  // paler than the others, but still to be counted
constexpr Size kDots{70, 24.8};
constexpr double kNumberAboveDots = 13;
constexpr double kSample = 86;
constexpr double kStoryLetters = 25, kStoryLine = 29;
constexpr double kCell = 64, kCellNumber = 40, kChartFrame = 4;

struct ChartColours {
    Colour ink, gap;
    std::optional<Colour> sheet;
};
// The sheet is optional: without one the chart's lines and numbers stand straight on the
// background.
constexpr ChartColours kBlueChart{tunables::kDarkText, Colour::bytes(255, 221, 110),
                                  Colour{1, 1, 1, 0.86}};
constexpr ChartColours kWhiteChart{Colour{1, 1, 1}, Colour::bytes(232, 140, 30), std::nullopt};

std::shared_ptr<Picture> picture(Group& group, const std::string& image, Size size, Vec2 at = {}) {
    return group.add<Picture>("Images/" + image + ".png", size, at);
}

}  // namespace

// Things side by side, their middles on one line.
class BoardView::Row {
public:
    explicit Row(Group& group) : group_(group) {}

    template <class T>
    std::shared_ptr<T> add(std::shared_ptr<T> node, double width, double gap) {
        // The gap goes before a node, never before the first. Two blanks with a gap of 21 get
        // their middles at 32 and 117 and a width of 149.
        if (!nodes_.empty()) width_ += gap;
        node->x = width_ + width / 2;
        width_ += width;
        nodes_.push_back(node);
        return node;
    }
    std::shared_ptr<Text> number(int number, double gap) {
        // The text must exist before it can be placed, as its width is known only from the node
        // itself.
        const auto text = group_.add<Text>(std::to_string(number), Text::Style{.size = kNumber});
        return add(text, text->width, gap);
    }
    std::shared_ptr<Picture> blank(double gap) {
        return add(picture(group_, "UI/blankCard", kBlank), kBlank.w, gap);
    }

    // Equally far from middle to middle, whatever their widths.
    void spread(double pitch) {
        // Overwrites the places and width that add() worked out. Three nodes at a pitch of 100
        // stand at 50, 150 and 250, in a row 300 wide. It has to come before centred().
        width_ = pitch * double(nodes_.size());
        for (std::size_t i = 0; i < nodes_.size(); ++i) nodes_[i]->x = (double(i) + 0.5) * pitch;
    }

    // Moves the middle of the row to the middle of its group.
    Size centred() const {
        // To be called once and last: width_ stays as it is, so a second call would shift the row
        // again.
        for (const NodeRef& node : nodes_) node->x -= width_ / 2;
        // The height is that of a blank card whatever stands in the row, so rows with and without
        // a blank are fitted to the same height.
        return {width_, kBlank.h};
    }

private:
    Group& group_;
    std::vector<NodeRef> nodes_;
    double width_ = 0;
};

// One function for each kind of board; it returns how much room its drawing takes.
class BoardView::Drawing {
public:
    explicit Drawing(BoardView& view) : view_(view), group_(*view.things_) {}

    // A width of zero tells draw() that there is nothing to show, and the band stays as it was.
    Size operator()(const std::monostate&) const { return {}; }

    Size operator()(const Things& things) const {
        for (const Things::Thing& thing : things.things) {
            const Vec2 at = thing.at;
            const auto shown = picture(group_, thing.image, {things.size, things.height}, at);
            shown->scale(thing.scale);
            if (thing.crossedOut) shown->alpha = kTakenAway;
        }
        // The crosses come in a second pass, so that they lie over all the pictures, also where
        // neighbours overlap.
        for (const Things::Thing& thing : things.things)
            if (thing.crossedOut)
                picture(group_, "UI/cardX", {59, 50}, thing.at)->scale(thing.scale);
        // The room is measured from the nodes just added, because the things may be scattered and
        // scaled one by one.
        const Rect box = group_.bounds();
        return {box.w, box.h};
    }

    Size operator()(const Sample& sample) const {
        const auto shown = picture(group_, sample.picture.image, {kSample, kSample});
        if (sample.picture.mirrored) shown->xScale = -1;
        return {kSample, kSample};
    }

    Size operator()(const SignRow& signs) const {
        Row row(group_);
        // The dots have to wait until the row is centred, since the numbers only then get their
        // final x.
        std::vector<std::pair<NodeRef, int>> dotted;
        for (const auto& piece : signs.row) {
            if (const int* number = std::get_if<int>(&piece)) {
                const auto text = row.number(*number, kGap);
                // Numbers below one or beyond the last dot picture go without dots. The picture
                // for 1 is at index 0.
                if (view_.dots_ && *number >= 1 && *number <= std::ssize(*view_.dots_))
                    dotted.emplace_back(text, *number);
                continue;
            }
            if (piece == SignRow::Piece(SignRow::Mark::Blank)) {
                view_.blanks_.push_back(row.blank(kGap));
                continue;
            }
            // Numbers and blanks are dealt with above, so a piece that holds no sign is drawn as
            // equals.
            const Sign* sign = std::get_if<Sign>(&piece);
            // The picture is 50 wide but counts as 30 in the row, which lets its empty edges reach
            // into the gaps.
            row.add(picture(group_, sign ? signPicture(*sign) : "equals", {kSymbol, kSymbol}),
                    kSignWidth, kGap);
        }
        const Size size = row.centred();
        for (const auto& [text, number] : dotted) {
            text->y -= kNumberAboveDots;
            const std::string& dots = view_.dots_->at(std::size_t(number) - 1);
            // The dots hang on the number's x but on the row's middle line, so raising the number
            // doesn't raise them.
            picture(group_, dots, kDots, Vec2{text->x, 0} + view_.dotsOffset_);
        }
        return size;
    }

    Size operator()(const ItemRow& items) const {
        Row row(group_);
        for (std::size_t i = 0; i < items.items.size(); ++i) {
            const auto* shown = std::get_if<ItemRow::Picture>(&items.items[i].shown);
            const double gap = shown ? kPictureGap : kItemGap;
            // The blank goes into both lists, so that an index into items_ remains the item's
            // place in the row.
            if (i == items.blank)
                view_.items_.push_back(view_.blanks_.emplace_back(row.blank(gap)));
            else if (shown)
                view_.items_.push_back(
                    row.add(picture(group_, shown->image, {shown->width, shown->height}),
                            shown->width, gap));
            else
                view_.items_.push_back(row.number(std::get<int>(items.items[i].shown), gap));
        }
        // Even spacing replaces the widths and gaps from the loop, so the gaps chosen there matter
        // only without it.
        if (view_.itemsSpacing_) row.spread(*view_.itemsSpacing_);
        return row.centred();
    }

    Size operator()(const NumberChart& chart) const {
        const double across = double(chart.across());
        // Laid out for two rows. Five across give 328 by 136, frame included.
        const Size size{across * kCell + 2 * kChartFrame, 2 * (kCell + kChartFrame)};
        const ChartColours& colours = view_.whiteChart_ ? kWhiteChart : kBlueChart;
        if (colours.sheet) group_.add<Box>(size, *colours.sheet, 10);
        std::vector<NodeRef> numbers;
        double widest = 0;
        for (std::size_t i = 0; i < chart.numbers.size(); ++i) {
            const double column = double(i % chart.across()), row = double(i / chart.across());
            // Cells lie around the chart's middle. With five across, index 7 is column 2 of row 1
            // and stands at 0, 32.
            const Vec2 at{(column - (across - 1) / 2) * kCell, (row - 0.5) * kCell};
            // Added before the square and the number, so that the coloured cell lies under them.
            if (i == chart.hidden) group_.add<Box>(Size{kCell, kCell}, colours.gap)->place(at);
            picture(group_, "gridSquare", {kCell, kCell}, at)->tint = colours.ink;
            const auto number = group_.add<Text>(std::to_string(chart.numbers[i]),
                                                 Text::Style{.size = kCellNumber}, at, colours.ink);
            numbers.push_back(number);
            widest = std::max(widest, number->width);
            // The hidden number is drawn and measured like the others, so showing it later changes
            // no sizes.
            if (i == chart.hidden) {
                view_.hidden_ = number;
                number->alpha = 0;
            }
        }
        // All numbers shrink alike, by what the widest needs. The limit is 52.48, so a widest
        // number of 60 scales them all to about 0.87; narrower ones keep their size.
        for (const NodeRef& number : numbers) number->scale(std::min(1.0, kCell * 0.82 / widest));
        return size;
    }

    Size operator()(const Story& story) const {
        Size size{0, kStoryLine * double(story.lines.size())};
        for (std::size_t i = 0; i < story.lines.size(); ++i) {
            // Lines are spread evenly around zero: three of them stand at -29, 0 and 29.
            const double y = (double(i) - double(story.lines.size() - 1) / 2) * kStoryLine;
            const auto line =
                group_.add<Text>(story.lines[i], Text::Style{.size = kStoryLetters}, Vec2{0, y});
            size.w = std::max(size.w, line->width);
        }
        return size;
    }

private:
    BoardView& view_;
    Group& group_;
};

BoardView::BoardView(const LevelStage& stage)
    : game_(stage.game),
      look_(stage.record.equation),
      height_(stage.record.grayBGY),
      whiteChart_(stage.whiteChart()),
      scope_(game_.engine) {
    const GameEntry& record = stage.record;
    if (record.equations) {
        dotsOffset_ = {record.equations->dotsOffsetX, record.equations->dotsOffsetY};
        // The equation's own scale counts for this one type only, while the dots' offset above is
        // taken for any record with equations.
        if (record.gameType == GameType::complexEquation) look_.scale *= record.equations->scale;
    }
    if (record.sequence) {
        look_.scale *= record.sequence->itemsScale;
        itemsSpacing_ = record.sequence->itemsSpacing;
    }
    const auto& layer = game_.layers.equationGroup;
    band_ =
        scope_.own(layer->add<Picture>("Images/UI/messageBG.png", Size{kBandWidth, kBandHeight}));
    things_ = scope_.own(layer->add<Group>());
    band_->visible = false;
    // Harmless before the first drawing, as fit() returns while drawn_ is empty.
    scope_.onResize([this] { fit(); });
}

void BoardView::draw(const Board& board) {
    drawn_ = std::visit(Drawing(*this), board);
    if (drawn_.w == 0) return;
    // A chart stands without the band. This must be settled before fit(), which leaves margins
    // only for a visible band.
    band_->visible = !std::holds_alternative<NumberChart>(board);
    largest_ = std::holds_alternative<Things>(board) ? kLargestThings : 1;
    fit();
    enter();
}

void BoardView::draw(const Equation& equation, const std::vector<std::string>* dots) {
    SignRow row;
    for (int place = 0; place < equation.places(); ++place) {
        // Equals goes before the last place and the sign before those between. With three places
        // and the second unknown, 2 and 5 give: 2, sign, blank, equals, 5.
        if (place + 1 == equation.places())
            row.row.emplace_back(SignRow::Mark::Equals);
        else if (place > 0)
            row.row.emplace_back(equation.sign);
        if (const auto& number = equation.at(place))
            row.row.emplace_back(*number);
        else
            row.row.emplace_back(SignRow::Mark::Blank);
    }
    // The list is only borrowed for this one drawing. Clearing the pointer afterwards keeps later
    // rows free of dots and of a list that may be gone.
    dots_ = dots;
    draw(row);
    dots_ = nullptr;
}

Group& BoardView::room(Size size) {
    // The size must be set before fit(), which scales the group for it. The caller then draws
    // around the group's own zero point.
    drawn_ = size;
    band_->visible = true;
    fit();
    enter();
    return *things_;
}

// Where a screen cuts off the top of the stage, the band makes room for the question.
void BoardView::fit() {
    if (drawn_.w == 0) return;
    // The band's lower edge stays put and only the top gives way. With height_ 100 and a safe
    // origin of 0, the top moves from 44 to 47, so the band is 109 high with its middle at 101.5.
    const double top =
        std::max(height_ - kBandHeight / 2, game_.screen().safeScreenOriginY + kQuestionRoom);
    band_->height = height_ + kBandHeight / 2 - top;
    band_->y = top + band_->height / 2;
    const double room = band_->height - (band_->visible ? 2 * kMargin : 0);
    things_->y = band_->y + look_.offsetY;
    // The tightest limit wins, then the record's scale is applied on top. A row 600 wide and 77.8
    // high on a full band may grow to 1.21 by height, but 476 / 600 holds it at 0.79.
    things_->scale(look_.scale * std::min({largest_, kRoom / drawn_.w, room / drawn_.h}));
}

void BoardView::enter() {
    const double middle = game_.screen().halfW;
    // Both are put off screen at once, so a new drawing starts from the edges even if the last one
    // was still moving.
    band_->x = -kOffScreen;
    things_->x = kOffScreen;
    for (const NodeRef& node : {NodeRef(band_), NodeRef(things_)})
        scope_.move(node, {.x = middle, .time = kSlide, .ease = Ease::outExpo});
}

void BoardView::fade(Millis time) {
    for (const NodeRef& node : {NodeRef(band_), NodeRef(things_)})
        scope_.move(node, {.alpha = 0, .time = time, .ease = Ease::outExpo});
}

void BoardView::leave() {
    scope_.move(band_, {.x = -kOffScreen, .time = kSlide, .ease = Ease::outExpo});
    scope_.move(things_, {.x = kOffScreen, .time = kSlide, .ease = Ease::outExpo});
    fade(kSlide);
}

void BoardView::showHidden() {
    // hidden_ is set only by a chart with a number held back; with other boards this does nothing.
    if (hidden_) scope_.move(hidden_, {.alpha = 1, .time = 150ms});
}

}  // namespace ravoz
