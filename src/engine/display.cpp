/*
 * Keeps the tree of things on the screen, finds what a touch meets and hands the visible parts to
 * the painter. `local` leads from a node's own coordinates to its parent's; drawing multiplies
 * these transforms on the way down, and a touch goes down through their inverses. A group owns its
 * children, while a child has only a plain pointer back, so `insert`, `remove` and `clear` must
 * keep both sides in step. Later children are drawn over earlier ones.
 */
#include "engine/display.h"

#include "engine/render/fonts.h"
#include "engine/render/painter.h"

#include <algorithm>
#include <array>
#include <cassert>
#include <cmath>
#include <iterator>
#include <numbers>
#include <utility>

namespace ravoz {

// Gives the transform that applies this one first and `outer` second. A shift by 5 inside an outer
// scale of 2 with a shift of 10 ends at 2 * 5 + 10 = 20.
Transform Transform::after(const Transform& outer) const {
    return {outer.a * a + outer.c * b,
            outer.b * a + outer.d * b,
            outer.a * c + outer.c * d,
            outer.b * c + outer.d * d,
            outer.a * tx + outer.c * ty + outer.tx,
            outer.b * tx + outer.d * ty + outer.ty};
}

std::optional<Transform> Transform::inverse() const {
    const double det = a * d - b * c;
    // A node scaled to nothing in one direction is flat, and no point on the stage leads back to a
    // single point in it.
    if (!std::isfinite(det) || std::abs(det) < 1e-12) return std::nullopt;
    return Transform{
        d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
}

Rect Transform::around(const Rect& box) const {
    // All four corners are needed, since after a turn any of them may be the outermost.
    const std::array corners{apply({box.x, box.y}), apply({box.right(), box.y}),
                             apply({box.x, box.bottom()}), apply({box.right(), box.bottom()})};
    Vec2 low = corners[0], high = corners[0];
    for (const Vec2 p : corners) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Node::remove() {
    if (!parent_) return;
    // The parent may hold the last reference. Without this one the node would be destroyed by the
    // erase, before `parent_` is cleared.
    const NodeRef alive = shared_from_this();
    std::erase(parent_->children_, alive);
    parent_ = nullptr;
}

void Node::toFront() {
    // `insert` takes the node out of its old place first, so it is never listed twice.
    if (parent_) parent_->insert(shared_from_this());
}

void Node::toBack() {
    if (parent_) parent_->insert(shared_from_this(), 0);
}

Rect Node::bounds() const { return {-anchorX * width, -anchorY * height, width, height}; }

Rect Node::stageBounds() const { return onStage().around(bounds()); }

Transform Node::local() const {
    const double angle = rotation * std::numbers::pi / 180;
    const double cosine = rotation == 0 ? 1 : std::cos(angle);
    const double sine = rotation == 0 ? 0 : std::sin(angle);
    Transform t{cosine * xScale, sine * xScale, -sine * yScale, cosine * yScale, x, y};
    // Moves the node so that its origin, not its zero point, lands on x and y. With x = 100, a
    // scale of 2 and an origin at 5, tx becomes 100 - 10 = 90, and the point 5 lands at 2 * 5 + 90
    // = 100.
    if (const Vec2 o = origin(); o != Vec2{}) {
        t.tx -= t.a * o.x + t.c * o.y;
        t.ty -= t.b * o.x + t.d * o.y;
    }
    return t;
}

Transform Node::onStage() const {
    Transform t = local();
    for (const Group* group = parent_; group; group = group->parent()) t = t.after(group->local());
    return t;
}

Vec2 Node::fromStage(Vec2 point) const {
    const auto inverse = onStage().inverse();
    // A node that is flattened somewhere up the tree has no inverse and gets the zero point.
    return inverse ? inverse->apply(point) : Vec2{};
}

double Node::stageAlpha() const {
    double product = 1;
    // Each alpha is clamped before it is multiplied, so a group at 1.5 cannot make up for a child
    // at 0.5. One hidden ancestor makes the whole product 0.
    for (const Node* node = this; node; node = node->parent_)
        product *= node->visible ? std::clamp(node->alpha, 0.0, 1.0) : 0;
    return product;
}

namespace {
const Node& topOf(const Node& node) { return node.parent() ? topOf(*node.parent()) : node; }
}  // namespace

bool Node::isOnStage() const {
    const auto* group = dynamic_cast<const Group*>(&topOf(*this));
    return group && group->shown_;
}

// Children that others still hold would otherwise point to a parent that is gone.
Group::~Group() { clear(); }

void Group::insert(NodeRef node, std::size_t index) {
    if (!node) return;
    for (const Node* outer = this; outer; outer = outer->parent())
        if (outer == node.get()) return;  // nothing can hold itself
    assert((!isOnStage() || !node->isOnStage() || &topOf(*this) == &topOf(*node)) &&
           "this stands on the stage of another game: make one for each");
    // The node may already be in this group, so the index counts the children that are left
    // without it. Moving a to 2 in a, b, c gives b, c, a. The limit has to be taken after this as
    // well.
    node->remove();
    node->parent_ = this;
    index = std::min(index, children_.size());
    children_.insert(children_.begin() + static_cast<std::ptrdiff_t>(index), std::move(node));
}

void Group::clear() {
    // The list is emptied before any child is let go, so a child's destructor finds this group
    // already empty.
    const auto gone = std::exchange(children_, {});
    for (const auto& child : gone) child->parent_ = nullptr;
}

// Lists what lies under the point from front to back, with the inner nodes before the group that
// holds them. A group counts as touched only where something in it is. A hidden group hides its
// children from touches too, unless it is touchable when invisible.
std::vector<NodeRef> Group::touchedAt(Vec2 own) const {
    std::vector<NodeRef> found;
    for (auto it = children_.rbegin(); it != children_.rend(); ++it) {
        const NodeRef& child = *it;
        if ((!child->visible || child->alpha <= 0) && !child->touchableWhenInvisible) continue;
        const auto inverse = child->local().inverse();
        if (!inverse) continue;
        const Vec2 point = inverse->apply(own);
        if (const auto* group = dynamic_cast<const Group*>(child.get())) {
            auto inner = group->touchedAt(point);
            if (inner.empty()) continue;
            std::ranges::move(inner, std::back_inserter(found));
        } else if (!child->hit(point)) {
            continue;
        }
        found.push_back(child);
    }
    return found;
}

Rect Group::bounds() const {
    Rect box;
    // Measured in the group's own coordinates, after each child's scale and turn. Hidden children
    // count as well.
    for (const auto& child : children_) box = box.united(child->local().around(child->bounds()));
    return box;
}

Vec2 Group::origin() const {
    if (!anchorChildren) return {};
    const Rect box = bounds();
    // With an anchor of 0.5 and children from 20 to 120, the origin is at 20 + 0.5 * 100 = 70.
    return {box.x + anchorX * box.w, box.y + anchorY * box.h};
}

void Group::draw(Painter& painter, const Transform& toStage, double shown) const {
    for (const auto& child : children_)
        if (child->visible)
            child->draw(painter, child->local().after(toStage),
                        shown * std::clamp(child->alpha, 0.0, 1.0));
}

namespace {
Colour faded(Colour colour, double alpha) {
    colour.a *= alpha;
    return colour;
}
}  // namespace

Picture::Picture(std::string file, Size size, Folder folder)
    : file_(std::move(file)), folder_(folder) {
    width = size.w;
    height = size.h;
}

void Picture::draw(Painter& painter, const Transform& toStage, double shown) const {
    painter.picture(file_, folder_, mask, bounds(), toStage, faded(tint, shown));
}

Snapshot::Snapshot(std::shared_ptr<Image> image, Size size) : image_(std::move(image)) {
    width = size.w;
    height = size.h;
}

void Snapshot::draw(Painter& painter, const Transform& toStage, double shown) const {
    if (image_) painter.snapshot(image_, bounds(), toStage, faded(tint, shown));
}

Text::Text(std::string text, Style style) : text_(std::move(text)), style_(std::move(style)) {
    measure();
}

void Text::write(std::string text) {
    if (text == text_) return;
    text_ = std::move(text);
    measure();
}

void Text::restyle(Style style) {
    if (style == style_) return;
    style_ = std::move(style);
    measure();
}

// Must follow each change of words or style, because anchors, touches and drawing rely on the
// width and height.
void Text::measure() {
    const Size size = fonts::layout(text_, style_).size;
    width = size.w;
    height = size.h;
}

void Text::draw(Painter& painter, const Transform& toStage, double shown) const {
    // The rim is drawn first, so that the letters cover its inner half. Its box grows on all
    // sides: 100 by 20 with a rim of 3 becomes 106 by 26.
    if (rim.width > 0) {
        Style outline = style_;
        outline.stroke = rim.width;
        const Rect box = bounds();
        painter.text(
            text_, outline,
            {box.x - rim.width, box.y - rim.width, box.w + 2 * rim.width, box.h + 2 * rim.width},
            toStage, faded(rim.colour, shown));
    }
    painter.text(text_, style_, bounds(), toStage, faded(tint, shown));
}

Box::Box(Size size, Colour fill, double round) : corner(round) {
    width = size.w;
    height = size.h;
    tint = fill;
}

void Box::draw(Painter& painter, const Transform& toStage, double shown) const {
    painter.box(bounds(), corner, toStage, faded(tint, shown), strokeWidth, faded(stroke, shown));
}

Circle::Circle(double radius, Colour fill) {
    width = height = 2 * radius;
    tint = fill;
}

bool Circle::hit(Vec2 own) const {
    const Rect box = bounds();
    // Keeps the divisions below from dividing by zero.
    if (box.empty()) return false;
    const double dx = (own.x - box.centre().x) / box.w, dy = (own.y - box.centre().y) / box.h;
    // The distances are parts of the full width and height, so the edge is at 0.5, squared 0.25,
    // even if the two sizes differ. In a circle 200 wide, 80 across and 60 down give 0.16 + 0.09,
    // just on the edge.
    return dx * dx + dy * dy <= 0.25;
}

void Circle::draw(Painter& painter, const Transform& toStage, double shown) const {
    painter.circle(bounds(), toStage, faded(tint, shown));
}

void Swarm::draw(Painter& painter, const Transform& toStage, double shown) const {
    painter.swarm(file_, items, toStage, shown);
}

}  // namespace ravoz
