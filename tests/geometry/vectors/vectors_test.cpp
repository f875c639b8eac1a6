/*
 * Pins down the exact arithmetic of the vector, matrix, quaternion and rectangle types, including
 * results that depend on the order of steps or on which argument wins. Values that floats hold
 * exactly are compared for equality, while most of those built from sines and cosines go through a
 * small distance check. The tests share no state beyond two constants.
 */
#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "core/errors.h"
#include "geometry/shapes/rectangle.h"
#include "geometry/vectors/quaternion.h"
#include "geometry/vectors/vector4.h"
#include "reflection/any.h"
#include "reflection/records/type_builder.h"

namespace QuarnCore::Geometry {
namespace {

const float kNaN = std::numeric_limits<float>::quiet_NaN();
const float kInf = std::numeric_limits<float>::infinity();

TEST(Vectors, NormalizeKeepsItsStepsPerKind) {
  // For this vector a division and a product with the rounded inverse differ in the last bit of both components.
  EXPECT_EQ(Vector3::Normalize({12, 35, 0}), Vector3(12.0f / 37, 35.0f / 37, 0));
  // The length is exactly 37, since 144 + 1225 = 1369, so the difference comes from the last step
  // alone: this type multiplies by 1 / 37, the other divides.
  EXPECT_EQ(Vector2::Normalize({12, 35}), Vector2(12 * (1 / 37.0f), 35 * (1 / 37.0f)));
  EXPECT_NE(Vector2::Normalize({12, 35}), Vector2(12.0f / 37, 35.0f / 37));
  EXPECT_TRUE(Vector3::Normalize(Vector3::Zero).IsNaN());
}

TEST(Vectors, NaNAndTiesFollowTheSecondValue) {
  EXPECT_FALSE(Vector3::NaN == Vector3::NaN);
  EXPECT_TRUE(Vector3(0.0f) == Vector3(-0.0f));
  // A comparison with NaN is false, and the false case takes the second argument: NaN first yields
  // 2, NaN second yields NaN. Equal zeros go the same way, which is how -0 wins below.
  EXPECT_EQ(Vector2::Max({kNaN, 1}, {2, 0}), Vector2(2, 1));
  EXPECT_TRUE(std::isnan(Vector2::Max({2, 0}, {kNaN, 1}).X));
  EXPECT_EQ(Vector2::Min({kNaN, 1}, {2, 0}), Vector2(2, 0));
  EXPECT_TRUE(std::signbit(Vector2::Min({0, 0}, {-0.0f, 0}).X));
  // Subtracting from 0 gives a plain zero, where flipping the sign would give -0.
  EXPECT_FALSE(std::signbit((-Vector2(0, 0)).X));
}

TEST(Vectors, ArithmeticIsPlainAndUnclamped) {
  // With crossed bounds the lower one wins.
  EXPECT_EQ(Vector2::Clamp({5, 5}, {1, 1}, {0, 0}), Vector2(1, 1));
  EXPECT_EQ(Vector2::Lerp({0, 0}, {10, 0}, 1.5f), Vector2(15, 0));
  EXPECT_EQ(Vector2(1, -1) / 0, Vector2(kInf, -kInf));
  EXPECT_EQ(Vector3::Reflect({1, -1, 0}, {0, 1, 0}), Vector3(1, 1, 0));
  EXPECT_EQ(Vector3::Cross(Vector3::UnitX, Vector3::UnitY), Vector3::UnitZ);
  Vector3 sum;
  Vector3::Add({1, 2, 3}, {1, 1, 1}, sum);
  EXPECT_EQ(sum, Vector3(2, 3, 4));
}

TEST(Vectors, ConvertDroppingAndZeroingTheHeight) {
  // The height dropped here is Z, although Up points along Y.
  const Vector2 ground = Vector3(1, 2, 3);
  EXPECT_EQ(ground, Vector2(1, 2));
  EXPECT_EQ(Vector3(ground), Vector3(1, 2, 0));
  EXPECT_EQ(Vector3(Vector4(1, 2, 3, 4)), Vector3(1, 2, 3));
  EXPECT_EQ(Vector3::Up, Vector3(0, 1, 0));
  EXPECT_EQ(Vector3::Forward, Vector3(0, 0, -1));
}

TEST(Vectors, HashTextAndUntypedEquality) {
  // Truncating the sum 1.8 gives 1; truncating each component first would give 0.
  EXPECT_EQ(Vector3(0.6f).GetHashCode(), 1);
  EXPECT_EQ(Vector2(-0.0f, kNaN).GetHashCode(), 2139095040);
  EXPECT_EQ(Vector3(1.5f, -2, 0).ToString(), "{X:1.5 Y:-2 Z:0}");
  EXPECT_EQ(Vector2(0.25f, 3).DebugDisplayString(), "0.25  3");
  EXPECT_TRUE(Vector2(1, 2).Equals(Any(Vector2(1, 2))));
  // The Vector3 would convert to an equal Vector2, but an untyped value must hold the same type to
  // be equal.
  EXPECT_FALSE(Vector2(1, 2).Equals(Any(Vector3(1, 2, 0))));
  EXPECT_FALSE(Vector2(0, 0).Equals(Any()));
}

TEST(MathHelper, InterpolatesWithExactEnds) {
  EXPECT_EQ(MathHelper::Hermite(2, 7, 9, 7, 0), 2);
  EXPECT_EQ(MathHelper::Hermite(2, 7, 9, 7, 1), 9);
  // The amount is first held between 0 and 1, so 2 acts as 1. For 0.5 the weight is 3 * 0.25 - 2 *
  // 0.125 = 0.5.
  EXPECT_EQ(MathHelper::SmoothStep(0, 10, 2), 10);
  EXPECT_EQ(MathHelper::SmoothStep(0, 10, -1), 0);
  EXPECT_EQ(MathHelper::SmoothStep(0, 10, 0.5f), 5);
  EXPECT_EQ(MathHelper::Clamp(0.5f, 1, 0), 1);
  EXPECT_EQ(Vector2::CatmullRom({0, 0}, {1, 2}, {2, 4}, {3, 6}, 0.5f), Vector2(1.5f, 3));
}

TEST(Matrix, AppliesTheLeftFactorFirst) {
  const Matrix scale(2, 0, 0, 0, 0, 2, 0, 0, 0, 0, 2, 0, 0, 0, 0, 1);
  const Matrix move = Matrix::CreateTranslation({1, 2, 3});
  // Scaled first, the point is 2, 2, 2 and then moves by 1, 2, 3. In the other order the move is
  // doubled as well.
  EXPECT_EQ(Vector3::Transform({1, 1, 1}, scale * move), Vector3(3, 4, 5));
  EXPECT_EQ(Vector3::Transform({1, 1, 1}, move * scale), Vector3(4, 6, 8));
  EXPECT_EQ((move * Matrix::Identity).Translation(), Vector3(1, 2, 3));
  EXPECT_EQ(Vector2::Transform({1, 1}, move), Vector2(2, 3));
  EXPECT_EQ(Vector3::TransformNormal({1, 1, 1}, move), Vector3(1, 1, 1));
}

TEST(Matrix, TransformsWholeArraysOrNothing) {
  const Matrix move = Matrix::CreateTranslation({1, 2, 0});
  const auto points = New<Array<Vector2>>(Array<Vector2>{{0, 0}, {1, 0}, {2, 0}});
  // Source and destination are the same array, and element 0 lies before both start indexes, so it
  // stays as it is.
  Vector2::Transform(points, 1, move, points, 1, 2);
  EXPECT_EQ(*points, (Array<Vector2>{{0, 0}, {2, 2}, {3, 2}}));

  const auto two = New<Array<Vector2>>(2);
  const auto three = New<Array<Vector3>>(3), shorter = New<Array<Vector3>>(2);
  const auto messageOf = [](auto action) -> std::string {
    try {
      action();
    } catch (const ArgumentError& error) {
      return error.Message();
    }
    return "";
  };
  const Quaternion turn = Quaternion::Identity;
  EXPECT_EQ(messageOf([&] { Vector2::Transform(nullptr, move, two); }), "sourceArray");
  EXPECT_EQ(messageOf([&] { Vector2::Transform(two, turn, nullptr); }), "destinationArray");
  // INT32_MAX + 2 would wrap to a negative 32-bit sum and slip past a check against the length.
  EXPECT_EQ(messageOf([&] { Vector2::Transform(two, INT32_MAX, move, points, 0, 2); }),
            "Source array length is lesser than sourceIndex + length");
  EXPECT_EQ(messageOf([&] { Vector2::Transform(points, move, two); }),
            "Destination array length is lesser than destinationIndex + length");
  EXPECT_EQ(messageOf([&] { Vector3::Transform(three, turn, shorter); }),
            "Destination array length is lesser than source array length");
  // The move would have turned the first zero vector into 1, 2, so untouched zeros show that
  // lengths are checked before anything is written.
  EXPECT_EQ(*two, Array<Vector2>(2));
}

void ExpectNear(const Vector3& a, const Vector3& b) {
  // A NaN distance fails this comparison as well.
  EXPECT_LT(Vector3::Distance(a, b), 1e-6f) << a.ToString();
}

TEST(Quaternion, RotatesAndItsMatrixRotatesBack) {
  const Quaternion quarter = Quaternion::CreateFromAxisAngle(Vector3::UnitZ, MathHelper::PiOver2);
  ExpectNear(Vector3::Transform(Vector3::UnitX, quarter), Vector3::UnitY);
  // The matrix turns the opposite way from the quaternion it is made from, so reading it back
  // below yields the conjugate.
  ExpectNear(Vector3::Transform(Vector3::UnitX, quarter.ToMatrix()), -Vector3::UnitY);
  ExpectNear(Vector2::Transform(Vector2::UnitX, quarter), Vector2::UnitY);
  const Quaternion back = Quaternion::CreateFromRotationMatrix(quarter.ToMatrix());
  ExpectNear(back.Xyz(), Quaternion::Conjugate(quarter).Xyz());

  // Roll first, then pitch, then yaw.
  const Quaternion turn = Quaternion::CreateFromYawPitchRoll(0.3f, 0.5f, 0.7f);
  // The same turn in single steps: 0.7 about Z, 0.5 about X, 0.3 about Y, the reverse of the
  // argument order.
  Vector3 step = Vector3::Transform({1, 2, 3}, Quaternion::CreateFromAxisAngle(Vector3::UnitZ, 0.7f));
  step = Vector3::Transform(step, Quaternion::CreateFromAxisAngle(Vector3::UnitX, 0.5f));
  step = Vector3::Transform(step, Quaternion::CreateFromAxisAngle(Vector3::UnitY, 0.3f));
  ExpectNear(Vector3::Transform({1, 2, 3}, turn), step);
}

TEST(Quaternion, FromRotationMatrixTakesTheLargestComponent) {
  const struct {
    Vector3 diagonal;
    Quaternion expected;
  } halfTurns[] = {
      {{1, 1, 1}, {0, 0, 0, 1}}, {{1, -1, -1}, {1, 0, 0, 0}}, {{-1, 1, -1}, {0, 1, 0, 0}}, {{-1, -1, 1}, {0, 0, 1, 0}}};
  for (const auto& [d, expected] : halfTurns) {
    // A half turn has a diagonal sum of -1, which makes W zero and useless as a divisor, so the
    // largest diagonal entry must choose the component to start from. For 1, -1, -1 that is X =
    // sqrt(1 + 1 + 1 + 1) / 2 = 1.
    const Matrix matrix(d.X, 0, 0, 0, 0, d.Y, 0, 0, 0, 0, d.Z, 0, 0, 0, 0, 1);
    EXPECT_EQ(Quaternion::CreateFromRotationMatrix(matrix), expected);
  }
}

TEST(Quaternion, BlendsAlongTheShorterArc) {
  const Quaternion a = Quaternion::CreateFromAxisAngle(Vector3::UnitZ, 0.4f);
  const Quaternion b = Quaternion::CreateFromAxisAngle(Vector3::UnitZ, 1.2f);
  const Quaternion middle = Quaternion::CreateFromAxisAngle(Vector3::UnitZ, 0.8f);
  ExpectNear(Quaternion::Slerp(a, b, 0.5f).Xyz(), middle.Xyz());
  // -b is the same rotation as b, but its dot product with a is negative; unless one end is
  // negated, the blend takes the long way round.
  ExpectNear(Quaternion::Slerp(a, -b, 0.5f).Xyz(), middle.Xyz());
  ExpectNear(Quaternion::Lerp(a, -b, 0.5f).Xyz(), middle.Xyz());
  // Equal ends have no angle between them, so the general formula would divide by a zero sine.
  EXPECT_EQ(Quaternion::Slerp(a, a, 0), a);
  EXPECT_EQ(Quaternion::Concatenate(a, b), Quaternion::Multiply(b, a));
  EXPECT_EQ(Quaternion::Identity.DebugDisplayString(), "Identity");
  EXPECT_EQ(Quaternion::Identity.ToString(), "{X:0 Y:0 Z:0 W:1}");
}

TEST(RectangleF, EdgesBelongOnlyLeftAndTop) {
  const RectangleF ten(0, 0, 10, 10);
  EXPECT_TRUE(ten.Contains(0, 0));
  EXPECT_FALSE(ten.Contains(10, 5));
  // A rectangle may share the right and bottom edges of the outer one, though a point on them is
  // outside.
  EXPECT_TRUE(ten.Contains(ten));
  EXPECT_FALSE(ten.Contains(RectangleF(2, 2, 9, 9)));
  EXPECT_EQ(RectangleF::Intersect(ten, {10, 0, 5, 5}), RectangleF::Empty);
  EXPECT_EQ(RectangleF::Intersect(ten, {5, 5, 10, 10}), RectangleF(5, 5, 5, 5));
  EXPECT_EQ(RectangleF::Union({0, 0, 1, 1}, {5, 5, 1, 1}), RectangleF(0, 0, 6, 6));
  // A size of zero isn't enough to be empty; the position counts as well.
  EXPECT_FALSE(RectangleF(3, 4, 0, 0).IsEmpty());
  RectangleF grown = ten;
  grown.Inflate(1, 2);
  EXPECT_EQ(grown, RectangleF(-1, -2, 12, 14));
  EXPECT_EQ(RectangleF(1, 2, 3.5f, 4).ToString(), "{X:1 Y:2 Width:3.5 Height:4}");
  EXPECT_EQ(Vector2(-1.7f, 2.9f).ToPoint(), Point(-1, 2));
}

}  // namespace
}  // namespace QuarnCore::Geometry
