/*
 * Paints a finished draw list with OpenGL ES 3, into the window or a texture. Paint first tells
 * the textures how large they are shown and has missing ones prepared; then a Painter uploads
 * vertices and indices once and goes through the commands in order. Groups and masks are painted
 * aside: a Begin command puts a spare texture on a stack of targets, and the matching End takes it
 * off, to paint it onto the target below or keep it as the mask. Begin and End must therefore pair
 * up. Blending expects colours premultiplied by alpha.
 */
#include <GLES3/gl3.h>

#include <array>
#include <string>

#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/draw/recording.h"
#include "engine/draw/window.h"

namespace engine {
namespace {

// --- programs on the card ------------------------------------------------------------------------

constexpr const char* kVertexShader = R"(#version 300 es
uniform vec4 view;
in vec3 place; in vec2 uv; in vec4 color;
out vec2 at; out vec4 tint;
void main() {
  at = uv;
  tint = color;
  gl_Position = vec4(place.xy * view.xy + view.zw * place.z, 0.0, place.z);
})";

// Put before the main of each look. toMask turns a pixel's place on the target into one on the
// mask texture; Use works it out. A uniform that a look doesn't use has the location -1, and
// OpenGL ignores what is set there.
constexpr const char* kShared = R"(#version 300 es
precision highp float;
uniform sampler2D picture, mask;
uniform vec4 toMask, flatColor, outline;
uniform vec2 texel;
uniform float width;
in vec2 at; in vec4 tint;
out vec4 result;
vec4 Grey(vec4 c) { return vec4(vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), c.a); }
float Mask() { return texture(mask, gl_FragCoord.xy * toMask.xy + toMask.zw).a; }
)";

// Indexed by the value of Look, so the order must follow that enum. The looks that read at * texel
// are for pictures painted aside, whose uv count pixels; End sets texel. The outline samples 16
// directions, 0.3927 being a sixteenth of a full turn, and every second one at half the width too:
// 24 samples around each pixel.
constexpr std::array<const char*, std::size_t(Look::Count)> kLooks = {
    "void main() { result = texture(picture, at) * tint; }",
    "void main() { result = Grey(texture(picture, at)) * tint; }",
    "void main() { result = texture(picture, at) * tint * Mask(); }",
    "void main() { result = Grey(texture(picture, at)) * tint * Mask(); }",
    "void main() { result = texture(picture, at) * tint * (1.0 - Mask()); }",
    "void main() { result = Grey(texture(picture, at)) * tint * (1.0 - Mask()); }",
    // The edge of a mask lies where alpha crosses the cutoff, one pixel wide.
    R"(void main() {
      float alpha = texture(picture, at).a;
      result = vec4(clamp((alpha - tint.a) / max(fwidth(alpha), 0.004) + 0.5, 0.0, 1.0) * step(0.004, alpha));
    })",
    "void main() { result = tint * (1.0 - texture(picture, at).a); }",
    "void main() { result = texture(picture, at * texel) * tint.a; }",
    "void main() { result = flatColor * texture(picture, at * texel).a * tint.a; }",
    // Whatever lies within the outline's width of the shape takes its colour; the picture covers it.
    R"(void main() {
      vec4 inner = texture(picture, at * texel);
      if (flatColor.a > 0.0) inner = flatColor * inner.a;
      float near = 0.0;
      for (int i = 0; i < 16; ++i) {
        vec2 way = vec2(cos(float(i) * 0.3927), sin(float(i) * 0.3927)) * width;
        near = max(near, texture(picture, (at + way) * texel).a);
        if ((i & 1) == 0) near = max(near, texture(picture, (at + way * 0.5) * texel).a);
      }
      result = (inner + outline * near * (1.0 - inner.a)) * tint.a;
    })",
};

struct Program {
  unsigned id = 0;
  int view, toMask, flatColor, outline, texel, width;
};

unsigned Compile(unsigned kind, const std::string& text) {
  const unsigned shader = glCreateShader(kind);
  const char* source = text.c_str();
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  int fine = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
  if (!fine) {
    char problem[1000] = "";
    glGetShaderInfoLog(shader, sizeof problem, nullptr, problem);
    Log::Error(problem, "shader");
  }
  return shader;
}

Program& ProgramFor(Look look) {
  static std::array<Program, std::size_t(Look::Count)> programs;
  Program& program = programs[std::size_t(look)];
  if (program.id) return program;
  program.id = glCreateProgram();
  glAttachShader(program.id, Compile(GL_VERTEX_SHADER, kVertexShader));
  glAttachShader(program.id, Compile(GL_FRAGMENT_SHADER, std::string(kShared) + kLooks[std::size_t(look)]));
  // Slots take effect at linking, so they are bound before it. They are the same in each program,
  // so the pointers that Upload sets serve them all.
  glBindAttribLocation(program.id, 0, "place");
  glBindAttribLocation(program.id, 1, "uv");
  glBindAttribLocation(program.id, 2, "color");
  glLinkProgram(program.id);
  const auto uniform = [&](const char* name) { return glGetUniformLocation(program.id, name); };
  program.view = uniform("view"), program.toMask = uniform("toMask"), program.flatColor = uniform("flatColor");
  program.outline = uniform("outline"), program.texel = uniform("texel"), program.width = uniform("width");
  // glUniform1i changes the program in use. The program keeps its texture units, so setting them
  // once is enough.
  glUseProgram(program.id);
  glUniform1i(uniform("picture"), 0);
  glUniform1i(uniform("mask"), 1);
  return program;
}

// --- textures to draw aside ----------------------------------------------------------------------

// Kept from frame to frame, in steps of size, so that a walking pet does not need a new one all the time.
class SpareTextures {
 public:
  std::shared_ptr<Texture> Take(Vec2 size) {
    constexpr int kStep = 128;
    // Rounded up to steps of 128: 130 by 90 becomes 256 by 128.
    const int width = (int(size.x) + kStep - 1) / kStep * kStep, height = (int(size.y) + kStep - 1) / kStep * kStep;
    for (Spare& spare : spares_) {
      const int w = spare.texture->width, h = spare.texture->height;
      // Passed over while somebody else holds it, when it is too small, or when it has more than
      // twice the area: for 256 by 256, one of 512 by 256 will do, one of 512 by 512 won't.
      if (spare.texture.use_count() > 1 || w < width || h < height || w * h > 2 * width * height) continue;
      spare.lastUsed = Time::Frame();
      return spare.texture;
    }
    spares_.push_back({Texture::ForDrawing(width, height), Time::Frame()});
    return spares_.back().texture;
  }
  void DropOld() {
    // A count of 1 means that this list alone holds it. Through abs, a spare also goes when the
    // frame count has jumped back.
    std::erase_if(spares_, [](const Spare& s) { return s.texture.use_count() == 1 && std::abs(Time::Frame() - s.lastUsed) > 30; });
  }

 private:
  struct Spare {
    std::shared_ptr<Texture> texture;
    std::int64_t lastUsed;
  };
  std::vector<Spare> spares_;
};
SpareTextures& Spares() {
  static auto* spares = new SpareTextures;  // outlives every list
  return *spares;
}

// --- painting ------------------------------------------------------------------------------------

Vec4 Premultiplied(const Color& c) { return {c.r * c.a, c.g * c.a, c.b * c.a, c.a}; }

// Paints one list. The stack of targets and the index arrays are static and shared by all
// Painters, so one must finish before the next is made.
class Painter {
 public:
  Painter(const DrawList::State& list, const Texture* target) : list_(list) {
    Target whole{.size = list.size, .height = list.size.y};
    // A texture's first row is the upper one, the window's the lower one.
    if (target) whole.framebuffer = target->framebuffer, whole.isUpsideDown = true;
    targets_.clear();
    targets_.push_back(whole);
  }

  void Run() {
    Upload();
    Bind();
    for (const DrawCommand& command : list_.commands) {
      switch (command.kind) {
        case DrawCommand::Shapes: Shapes(command, command.texture ? *command.texture : *Texture::White()); break;
        case DrawCommand::Clear: Clear(command.color); break;
        case DrawCommand::BeginAside:
        case DrawCommand::BeginMask: Begin(command); break;
        case DrawCommand::EndAside: End(command); break;
        case DrawCommand::EndMask: EndMask(); break;
      }
    }
    Spares().DropOld();
  }

 private:
  struct Target {
    std::shared_ptr<Texture> texture;
    unsigned framebuffer = 0;
    Vec2 origin{0, 0}, size{0, 0};
    float height = 0;
    bool isUpsideDown = false;
  };

  // Brings the indices of each command together.
  void SortIndices() {
    // The runs of one command may lie scattered, yet it is drawn with one call. With counts 6 and
    // 3, the commands start at 0 and 6; each copied run moves its command's entry on, until they
    // read 6 and 9, the ends. This needs count to be the sum of the command's runs.
    firsts_.resize(list_.commands.size());
    int next = 0;
    for (std::size_t i = 0; i < firsts_.size(); next += list_.commands[i++].count) firsts_[i] = next;
    indices_.resize(std::size_t(next));
    for (const IndexRun& run : list_.runs) {
      std::copy_n(list_.indices.begin() + run.first, run.count, indices_.begin() + firsts_[std::size_t(run.command)]);
      firsts_[std::size_t(run.command)] += run.count;
    }
  }

  void Upload() {
    static unsigned buffers[2] = {0, 0};
    if (!buffers[0]) glGenBuffers(2, buffers);
    SortIndices();
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list_.vertices.size() * sizeof(ScreenVertex)), list_.vertices.data(), GL_STREAM_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices_.size() * 4), indices_.data(), GL_STREAM_DRAW);
    const auto field = [](unsigned index, int count, unsigned type, std::size_t offset) {
      glEnableVertexAttribArray(index);
      glVertexAttribPointer(index, count, type, type == GL_UNSIGNED_BYTE, sizeof(ScreenVertex), reinterpret_cast<void*>(offset));
    };
    field(0, 3, GL_FLOAT, offsetof(ScreenVertex, place));
    field(1, 2, GL_FLOAT, offsetof(ScreenVertex, uv));
    field(2, 4, GL_UNSIGNED_BYTE, offsetof(ScreenVertex, color));
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  }

  void Bind() {
    const Target& target = targets_.back();
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
    glViewport(0, 0, int(target.size.x), int(target.size.y));
    // The view depends on the target, so the next Use must send it again, even for the same look.
    look_ = Look::Count;
  }

  void Clear(const Color& color) {
    const Vec4 c = Premultiplied(color);
    glClearColor(c.x, c.y, c.z, c.w);
    glClear(GL_COLOR_BUFFER_BIT);
  }

  void Use(Look look) {
    if (look == look_) return;
    look_ = look;
    program_ = &ProgramFor(look);
    glUseProgram(program_->id);
    const Target& t = targets_.back();
    const float up = t.isUpsideDown ? -1 : 1;
    // From screen units to -1..1: on a target 800 wide, x = 400 gives 400 * 0.0025 - 1 = 0, the
    // middle. The shader multiplies the offset by place.z, because the card divides the result by
    // it.
    const Vec2 scale{2 / t.size.x, up * 2 / t.size.y};
    glUniform4f(program_->view, scale.x, scale.y, -1 - t.origin.x * scale.x, -up - t.origin.y * scale.y);
    if (!mask_ || program_->toMask < 0) return;
    const Vec2 part{1.0f / float(mask_->width), 1.0f / float(mask_->height)};
    // The screen's y at the target's row 0. On an upside-down target 600 high, row 100 is y = 600
    // - 100 = 500; a mask 256 high that begins at 400 is then read at 100 / 256.
    const float base = t.isUpsideDown ? t.height : t.origin.y;
    glUniform4f(program_->toMask, part.x, up * part.y, (t.origin.x - maskOrigin_.x) * part.x, (base - maskOrigin_.y) * part.y);
  }

  void Shapes(const DrawCommand& command, Texture& texture) {
    texture.Prepare();
    // Shapes whose texture is still not on the card after Prepare are left out of this painting.
    if (!texture.id || command.count == 0) return;
    Use(command.look);
    // firsts_ holds the ends by now, so the count is taken off. The command must be the element of
    // list_.commands itself, as its address gives its number.
    const int first = firsts_[std::size_t(&command - list_.commands.data())] - command.count;
    glBindTexture(GL_TEXTURE_2D, texture.id);
    glDrawElements(GL_TRIANGLES, command.count, GL_UNSIGNED_INT, reinterpret_cast<void*>(std::size_t(first) * 4));
  }

  void Begin(const DrawCommand& command) {
    const Vec2 size = command.region.Size();
    // At least 1 by 1, so that an empty region still gets a target, which the matching End takes
    // off again.
    auto texture = Spares().Take(glm::max(size, Vec2(1)));
    // The size is the texture's and not the region's, so one screen unit stays one pixel although
    // the spare is larger.
    targets_.push_back({texture, texture->framebuffer, command.region.min, {texture->width, texture->height}});
    Bind();
    Clear({0, 0, 0, 0});
  }

  void End(const DrawCommand& command) {
    // Held until the end of this method, as the target that owned it goes before it is painted.
    const auto texture = std::move(targets_.back().texture);
    targets_.pop_back();
    Bind();
    if (command.count == 0) return;
    // Comes before the uniforms, as these go to the program in use. Shapes asks for the same look
    // again, which changes nothing.
    Use(command.look);
    const Vec4 flat = Premultiplied(command.color), outline = Premultiplied(command.outline);
    glUniform2f(program_->texel, 1.0f / float(texture->width), 1.0f / float(texture->height));
    glUniform4f(program_->flatColor, flat.x, flat.y, flat.z, flat.w);
    glUniform4f(program_->outline, outline.x, outline.y, outline.z, outline.w);
    glUniform1f(program_->width, command.outlineWidth);
    Shapes(command, *texture);
  }

  void EndMask() {
    // Holding the texture keeps Take from handing it out while later shapes are still cut by it.
    mask_ = std::move(targets_.back().texture);
    maskOrigin_ = targets_.back().origin;
    targets_.pop_back();
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, mask_->id);
    // Back to unit 0, where Shapes binds its pictures.
    glActiveTexture(GL_TEXTURE0);
    Bind();
  }

  const DrawList::State& list_;
  // Kept, so that painting allocates nothing.
  static inline std::vector<Target> targets_;
  static inline std::vector<int> firsts_;  // after sorting: where the indices of each command end
  static inline std::vector<std::uint32_t> indices_;
  Look look_ = Look::Count;
  Program* program_ = nullptr;
  std::shared_ptr<Texture> mask_;
  Vec2 maskOrigin_{0, 0};
};

}  // namespace

void TellScales(const DrawList::State& list) {
  // This is twice a triangle's area. Both sums below are doubled alike, so their ratio is right.
  const auto area = [](Vec2 a, Vec2 b, Vec2 c) { return std::abs((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)); };
  const auto screen = [](const ScreenVertex& v) { return Vec2(v.place) / v.place.z; };
  for (const IndexRun& run : list.runs) {
    Texture* texture = list.commands[std::size_t(run.command)].texture.get();
    if (!texture) continue;
    if (texture->IsWhole()) {
      texture->ShowAt(0);
      continue;
    }
    float shown = 0, painted = 0;
    for (int i = run.first; i + 2 < run.first + run.count; i += 3) {
      const auto corner = [&](int which) -> const ScreenVertex& { return list.vertices[list.indices[std::size_t(i + which)]]; };
      shown += area(screen(corner(0)), screen(corner(1)), screen(corner(2)));
      painted += area(corner(0).uv, corner(1).uv, corner(2).uv) * float(texture->width) * float(texture->height);
    }
    // The root turns a ratio of areas into one of lengths: a picture of 512 by 512 shown at 128 by
    // 128 gives the root of 1/16, which is 0.25. Where the triangles cover hardly any of the
    // picture there is no useful ratio, and 0 is told.
    texture->ShowAt(painted > 1 ? std::sqrt(shown / painted) : 0);
  }
}

void Paint(const DrawList::State& list, const Texture* target) {
  if (!Window::CanDraw()) return;
  TellScales(list);
  for (const DrawCommand& command : list.commands)
    if (command.texture && !command.texture->id) command.texture->PrepareAhead();  // a panel brings many pages: side by side they are there sooner
  Painter(list, target).Run();
}

}  // namespace engine
