#pragma once

#include "geometry/geometry.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace ravoz {

class Group;
class Image;
class Painter;  // draws nodes; the engine's own

// The place of one coordinate system in another: a 2 by 3 matrix.
struct Transform {
    double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    Transform after(const Transform& outer) const;  // first this, then `outer`
    std::optional<Transform> inverse() const;       // none where something is scaled to nothing
    Rect around(const Rect& box) const;             // the upright box around the moved one
};

// One thing in the display list, or scene graph. Its group owns it; whoever made it may hold a
// reference, and everything done to a node that has been removed is harmless. All properties can be
// set at any time and moved by transitions (Scope::move).
class Node : public std::enable_shared_from_this<Node> {
public:
    virtual ~Node() = default;
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    double x = 0, y = 0;  // where the anchor stands in the group
    double rotation = 0;
    double xScale = 1, yScale = 1;  // a negative scale mirrors
    double alpha = 1;
    double width = 0, height = 0;         // size before scaling; groups have none of their own
    double anchorX = 0.5, anchorY = 0.5;  // share of the size that stands on x, y
    Colour tint;                          // multiplied with a picture's colours, or the fill
    bool visible = true;
    bool touchableWhenInvisible = false;
    std::string name;  // what it is in the game; tests and error messages show it

    void place(Vec2 p) { x = p.x, y = p.y; }
    Vec2 position() const { return {x, y}; }
    void scale(double s) { xScale = yScale = s; }
    void anchor(double ax, double ay) { anchorX = ax, anchorY = ay; }

    Group* parent() const { return parent_; }
    void remove();  // out of its group; harmless when it is in none
    void toFront();
    void toBack();

    // Its own rectangle before placing, and the same around it on the stage.
    virtual Rect bounds() const;
    Rect stageBounds() const;

    Transform local() const;    // own coordinates to the group's
    Transform onStage() const;  // own coordinates to the stage's
    Vec2 toStage(Vec2 own = {}) const { return onStage().apply(own); }
    Vec2 fromStage(Vec2 point) const;

    double stageAlpha() const;  // with all its groups' alpha; 0 when one of them is hidden
    bool isOnStage() const;     // part of the shown display list
    virtual bool hit(Vec2 own) const { return bounds().contains(own); }

    // `toStage` maps its own coordinates; `shown` is its alpha with that of all its groups.
    virtual void draw(Painter& painter, const Transform& toStage, double shown) const = 0;

protected:
    Node() = default;
    virtual Vec2 origin() const { return {}; }  // its own point that stands on x, y

private:
    friend class Group;
    Group* parent_ = nullptr;
};

using NodeRef = std::shared_ptr<Node>;

// Holds other nodes, the first at the back.
class Group : public Node {
public:
    Group() = default;
    ~Group() override;

    // True: the group's place is the anchor of the box around its children.
    bool anchorChildren = false;

    const std::vector<NodeRef>& children() const { return children_; }
    bool empty() const { return children_.empty(); }

    // Takes the node out of its old group; `index` counts from the back.
    void insert(NodeRef node, std::size_t index);
    void insert(NodeRef node) { insert(std::move(node), children_.size()); }

    // Makes a node in front of the others: `layer->add<Picture>("Images/UI/logo.png", Size{472,
    // 180})`.
    template <class T, class... Args>
    std::shared_ptr<T> add(Args&&... args) {
        auto node = std::make_shared<T>(std::forward<Args>(args)...);
        insert(node);
        return node;
    }

    void clear();

    // What a finger at this point of the group touches, the front first; a group follows the things
    // in it. Hidden things are left out unless they are touchable when invisible, and with a hidden
    // group all that it holds.
    std::vector<NodeRef> touchedAt(Vec2 own) const;

    Rect bounds() const override;
    bool hit(Vec2) const override { return false; }  // only what is in it can be touched
    void draw(Painter& painter, const Transform& toStage, double shown) const override;

protected:
    Vec2 origin() const override;

private:
    friend class Node;
    friend class Stage;
    std::vector<NodeRef> children_;
    bool shown_ = false;  // the stage's own group
};

// Where a picture's file lies.
enum class Folder { Resources, Documents };

// A picture file drawn at `width` by `height`. "Images/x.png" also stands for "Images/x@2x.png",
// which is used where the stage is shown at one and a half times its size or more.
class Picture : public Node {
public:
    Picture(std::string file, Size size, Folder folder = Folder::Resources);
    Picture(std::string file, Size size, Vec2 place) : Picture(std::move(file), size) {
        this->place(place);
    }

    const std::string& file() const { return file_; }
    Folder folder() const { return folder_; }
    void show(std::string file) { file_ = std::move(file); }  // the same picture with another face

    // Only what lies under the opaque parts of `file` is shown; where that picture knows no
    // transparency, under its white parts. The mask is drawn at `size` around `centre`, in units
    // from the middle of the picture, and turned there. An empty file takes the mask away.
    struct Mask {
        std::string file;
        Size size;
        Vec2 centre;
        double rotation = 0;
        bool operator==(const Mask&) const = default;
    };
    Mask mask;

    void draw(Painter& painter, const Transform& toStage, double shown) const override;

private:
    std::string file_;
    Folder folder_ = Folder::Resources;
};

// What the screen showed at one moment (Stage::capture).
class Snapshot : public Node {
public:
    Snapshot(std::shared_ptr<Image> image, Size size);
    void draw(Painter& painter, const Transform& toStage, double shown) const override;

private:
    std::shared_ptr<Image> image_;
};

enum class Align { left, centre, right };

// A text in one of the fonts of the "Fonts" folder, sharp at any size. `width` and `height` follow
// from what is written; `tint` is its colour.
class Text : public Node {
public:
    struct Style {
        std::string font = "Fredoka-SemiBold";
        double size = 20;      // height of a line in units, as fonts count it
        double wrapWidth = 0;  // 0: only at line breaks
        Align align = Align::centre;
        double stroke = 0;  // above 0 only the letters' outline is drawn, so far out
        bool operator==(const Style&) const = default;
    };

    Text(std::string text, Style style);
    Text(std::string text, Style style, Vec2 place, Colour colour = {})
        : Text(std::move(text), std::move(style)) {
        this->place(place);
        tint = colour;
    }

    // An edge around the letters, outside `width` and `height`.
    struct Rim {
        double width = 0;
        Colour colour;
    } rim;

    const std::string& text() const { return text_; }
    const Style& style() const { return style_; }
    void write(std::string text);
    void restyle(Style style);

    void draw(Painter& painter, const Transform& toStage, double shown) const override;

private:
    void measure();
    std::string text_;
    Style style_;
};

// A filled rectangle, with round corners when `corner` is above 0.
class Box : public Node {
public:
    Box(Size size, Colour fill, double corner = 0);
    double corner = 0;
    double strokeWidth = 0;  // drawn inside the edge
    Colour stroke;
    void draw(Painter& painter, const Transform& toStage, double shown) const override;
};

class Circle : public Node {
public:
    Circle(double radius, Colour fill);
    bool hit(Vec2 own) const override;
    void draw(Painter& painter, const Transform& toStage, double shown) const override;
};

// Many small copies of one picture, drawn in one go: title dots, particles. The field draws them in
// its own coordinates; it takes no touches.
class Swarm : public Node {
public:
    struct Item {
        double x = 0, y = 0, width = 0, height = 0, rotation = 0, alpha = 1;
        Colour tint;
    };
    explicit Swarm(std::string file) : file_(std::move(file)) {}
    std::vector<Item> items;
    const std::string& file() const { return file_; }
    Rect bounds() const override { return {}; }
    void draw(Painter& painter, const Transform& toStage, double shown) const override;

private:
    std::string file_;
};

}  // namespace ravoz
